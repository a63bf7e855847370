#include "platform/value.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <map>
#include <nlohmann/json.hpp>
#include <ostream>

struct Value::Data {
    static constexpr size_t few = 40;  // fields, which are found quickest one after another

    std::string text;
    std::vector<Value> items;
    std::vector<Field> fields;
    std::map<std::string, size_t, std::less<>> places;  // of more than a few fields

    Field* find(std::string_view name) {
        if (fields.size() <= few) {
            auto found = std::find_if(fields.begin(), fields.end(), [&](auto& field) { return field.first == name; });
            return found == fields.end() ? nullptr : &*found;
        }
        auto found = places.find(name);
        return found == places.end() ? nullptr : &fields[found->second];
    }
    void add(std::string_view name, Value value) {
        fields.emplace_back(name, std::move(value));
        if (fields.size() <= few) return;
        for (size_t place = places.size(); place < fields.size(); ++place) places.emplace(fields[place].first, place);
    }
    void remove(Field* field) {
        auto gone = size_t(field - fields.data());
        places.erase(field->first);
        fields.erase(fields.begin() + long(gone));
        if (fields.size() <= few) places.clear();
        for (auto& [name, place] : places) place -= place > gone;
    }
};

namespace {
constexpr double lastWhole = 1LL << 53;  // up to there a number keeps every digit
}

Value::Value(std::string text) : kind_(Kind::text), data_(std::make_shared<Data>()) { data_->text = std::move(text); }

Value::Value(std::initializer_list<Field> record) : kind_(Kind::record), data_(std::make_shared<Data>()) {
    for (auto& [key, value] : record) set(key, value);
}

Value Value::list(std::vector<Value> items) {
    Value list;
    list.kind_ = Kind::list;
    list.data_ = std::make_shared<Data>();
    list.data_->items = std::move(items);
    return list;
}

std::optional<double> Value::number() const {
    if (kind_ == Kind::number) return number_;
    if (kind_ != Kind::text) return {};
    std::string_view digits = data_->text;
    while (digits.starts_with(' ')) digits.remove_prefix(1);
    while (digits.ends_with(' ')) digits.remove_suffix(1);
    if (digits.starts_with('+')) digits.remove_prefix(1);
    double result = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), result);
    if (error != std::errc() || end != digits.data() + digits.size() || !std::isfinite(result)) return {};
    return result;
}

long long Value::whole(long long otherwise) const {
    auto n = number();
    return n && std::abs(*n) < 9e18 ? (long long)(std::floor(*n)) : otherwise;
}

std::string numberText(double number) {
    char buffer[40];
    bool isWhole = number == std::floor(number) && std::abs(number) <= lastWhole;
    auto format = isWhole ? std::chars_format::fixed : std::chars_format::general;
    auto end = std::to_chars(buffer, std::end(buffer), number == 0 ? 0.0 : number, format, isWhole ? 0 : 14).ptr;
    return {buffer, end};  // with a point whatever the machine's language
}

std::string Value::text(std::string_view otherwise) const {
    if (kind_ == Kind::text) return data_->text;
    if (kind_ == Kind::number) return numberText(number_);
    return std::string(otherwise);
}

Value Value::operator[](std::string_view key) const {
    auto* field = kind_ == Kind::record ? data_->find(key) : nullptr;
    return field ? field->second : Value();
}

Value Value::at(std::string_view path) const {
    Value here = *this;
    while (true) {
        auto end = path.find("::");
        here = here[path.substr(0, end)];
        if (end == path.npos || !here) return here;
        path.remove_prefix(end + 2);
    }
}

size_t Value::size() const {
    return kind_ == Kind::list ? data_->items.size() : kind_ == Kind::record ? data_->fields.size() : 0;
}

namespace {
std::vector<Value::Field> inOrder(std::vector<Value::Field> fields) {
    auto place = [](const Value::Field& field) { return Value(field.first).number(HUGE_VAL); };
    std::stable_sort(fields.begin(), fields.end(), [&](auto& a, auto& b) { return place(a) < place(b); });
    return fields;
}
}  // namespace

std::vector<Value> Value::items() const {
    if (kind_ == Kind::list) return data_->items;
    std::vector<Value> values;
    for (auto& field : inOrder(fields())) values.push_back(std::move(field.second));
    return values;
}

Value Value::item(size_t index) const {
    if (index >= size()) return {};
    if (kind_ == Kind::list) return data_->items[index];
    auto [key, value] = inOrder(fields())[index];
    return Value(key).number() ? value : Value();
}

const std::vector<Value::Field>& Value::fields() const& {
    static const std::vector<Field> none;
    return kind_ == Kind::record ? data_->fields : none;
}

Value& Value::set(std::string_view key, Value value) {
    if (kind_ == Kind::absent) *this = record();
    if (kind_ != Kind::record) return *this;
    auto* field = data_->find(key);
    if (!value) {
        if (field) data_->remove(field);
    } else if (field) {
        field->second = std::move(value);
    } else {
        data_->add(key, std::move(value));
    }
    return *this;
}

Value& Value::add(Value item) {
    if (kind_ == Kind::absent) *this = list();
    if (kind_ == Kind::list) data_->items.push_back(std::move(item));
    if (kind_ != Kind::record) return *this;
    long long next = 0;
    for (auto& [key, value] : fields()) next = std::max(next, Value(key).whole(-1) + 1);
    return set(std::to_string(next), std::move(item));
}

void Value::removeItem(size_t index) {
    if (index >= size()) return;
    if (kind_ == Kind::record) return remove(inOrder(fields())[index].first);
    data_->items.erase(data_->items.begin() + long(index));
}

Value Value::copy() const {
    if (kind_ != Kind::list && kind_ != Kind::record) return *this;
    Value mine = *this;
    mine.data_ = std::make_shared<Data>(*data_);
    for (auto& item : mine.data_->items) item = item.copy();
    for (auto& field : mine.data_->fields) field.second = field.second.copy();
    return mine;
}

bool Value::operator==(const Value& other) const {
    if ((isNumber() && other.isText()) || (isText() && other.isNumber())) return number() == other.number();
    if (kind_ != other.kind_ || number_ != other.number_) return false;
    if (data_ == other.data_) return true;
    if (kind_ == Kind::text) return data_->text == other.data_->text;
    if (kind_ == Kind::list) return data_->items == other.data_->items;
    if (size() != other.size()) return false;
    return std::all_of(
        data_->fields.begin(), data_->fields.end(), [&](auto& field) { return other[field.first] == field.second; });
}

namespace {
using Json = nlohmann::ordered_json;

// Builds the value while the text is read.
class Reader : public nlohmann::json_sax<Json> {
    static constexpr size_t deepest = 200;    // what lies deeper is left out
    static constexpr size_t absurd = 10'000;  // nobody means that
    struct Open {
        Value value;
        std::string key = {};  // of the field that comes next
    };
    std::vector<Open> open_;

    bool put(Value value) {
        if (open_.empty())
            result = std::move(value);
        else if (open_.back().value.isList())
            open_.back().value.add(std::move(value));
        else if (value)
            open_.back().value.set(open_.back().key, std::move(value));
        return true;
    }
    // An id that a number has no room for stays as it is written.
    bool putWhole(auto value) { return std::abs(double(value)) <= lastWhole ? put(value) : put(std::to_string(value)); }
    bool open(Value value) { return open_.push_back({std::move(value)}), open_.size() < absurd; }
    bool close() {
        Value value = std::move(open_.back().value);
        open_.pop_back();
        return open_.size() >= deepest || put(std::move(value));
    }

public:
    Value result;

    bool null() override { return put({}); }
    bool boolean(bool value) override { return put(value); }
    bool number_integer(number_integer_t value) override { return putWhole(value); }
    bool number_unsigned(number_unsigned_t value) override { return putWhole(value); }
    bool number_float(number_float_t value, const string_t&) override { return put(value); }
    bool string(string_t& text) override { return put(std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return open(Value::record()); }
    bool start_array(size_t) override { return open(Value::list()); }
    bool key(string_t& name) override { return open_.back().key = std::move(name), true; }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool parse_error(size_t, const std::string&, const nlohmann::detail::exception&) override { return false; }
};

// Whoever cuts a text inside a picture letter leaves half of it, a "\ud83c" without the "\udf40" that belongs to it. It
// becomes the sign for a letter that cannot be read.
std::string withoutHalfLetters(std::string_view json) {
    std::string whole(json);
    auto half = [&](size_t at) {  // 0: none, 1: the first, 2: the second
        if (whole.compare(at, 2, "\\u") != 0 || at + 6 > whole.size() || (whole[at + 2] | 32) != 'd') return 0;
        auto place = std::string_view("89abcdef").find(char(whole[at + 3] | 32));
        return place < 4 ? 1 : place < 8 ? 2 : 0;
    };
    for (size_t at = 0; (at = whole.find('\\', at)) != whole.npos; at += 2) {
        int which = half(at);
        if (which == 1 && half(at + 6) == 2)
            at += 10;
        else if (which)
            whole.replace(at + 2, 4, "fffd");
    }
    return whole;
}

// Straight into the text: every answer goes this way, and a world with all its players.
class Writer {
    const bool readable_;

    void separate(bool isFirst, size_t depth) {
        if (!isFirst) result += ',';
        beginLine(depth);
    }
    void beginLine(size_t depth) {
        if (readable_) result.append(1, '\n').append(2 * depth, ' ');
    }
    void write(const std::string& text) {
        bool isPlain =
            std::ranges::all_of(text, [](unsigned char c) { return c >= ' ' && c < 0x80 && c != '"' && c != '\\'; });
        if (isPlain)
            result.append(1, '"').append(text).append(1, '"');
        else
            result += Json(text).dump(-1, ' ', false, Json::error_handler_t::replace);
    }
    void write(double number) {
        bool isWhole = number == std::floor(number) && std::abs(number) <= lastWhole;
        result += isWhole ? std::to_string((long long)(number)) : Json(number).dump();
    }

public:
    std::string result;

    explicit Writer(bool readable) : readable_(readable) {}
    void write(const Value& value, size_t depth = 0) {
        bool isFirst = true;
        switch (value.kind()) {
            case Value::Kind::boolean:
                result += value.isTrue() ? "true" : "false";
                return;
            case Value::Kind::number:
                return write(value.number(0));
            case Value::Kind::text:
                return write(value.text());
            case Value::Kind::list:
                result += '[';
                for (auto& item : value.items()) {
                    separate(std::exchange(isFirst, false), depth + 1);
                    write(item, depth + 1);
                }
                if (!isFirst) beginLine(depth);
                result += ']';
                return;
            case Value::Kind::record:
                result += '{';
                for (auto& [key, field] : value.fields()) {
                    separate(std::exchange(isFirst, false), depth + 1);
                    write(key);
                    result += readable_ ? ": " : ":";
                    write(field, depth + 1);
                }
                if (!isFirst) beginLine(depth);
                result += '}';
                return;
            default:
                result += "null";
        }
    }
};
}  // namespace

Value Value::parse(std::string_view json) {
    Reader reader;
    if (Json::sax_parse(json, &reader)) return reader.result;
    Reader again;
    return Json::sax_parse(withoutHalfLetters(json), &again) ? again.result : Value();
}

std::string Value::json(bool readable) const {
    Writer writer(readable);
    writer.write(*this);
    return std::move(writer.result);
}

std::ostream& operator<<(std::ostream& out, const Value& value) { return out << value.json(); }
