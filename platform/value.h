#pragma once
#include <concepts>
#include <initializer_list>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What comes from outside: answers, pushes, tables, settings. Absent, a bool, a number, a text, a list or a record.
// Reading never fails: what is missing is absent, and absent is neither 0 nor "". Lists and records are shared by all
// copies of a value, so what one holder writes every other one reads; copy() gives a value of its own.
class Value {
public:
    enum class Kind { absent, boolean, number, text, list, record };
    using Field = std::pair<std::string, Value>;

    Value() = default;
    Value(std::nullptr_t) {}
    Value(std::same_as<bool> auto b) : Value(Kind::boolean, b) {}
    template <class N>
    requires(std::integral<N> || std::floating_point<N>) && (!std::same_as<N, bool>)Value(N n)
        : Value(Kind::number, double(n)) {}
    Value(const char* text) : Value(std::string(text)) {}
    Value(std::string_view text) : Value(std::string(text)) {}
    Value(std::string text);
    template <class T>
    Value(const std::optional<T>& maybe) : Value(maybe ? Value(*maybe) : Value()) {}
    Value(std::initializer_list<Field> record);  // {{"gameId", id}, {"bet", 5}}; absent fields are left out
    static Value list(std::vector<Value> items = {});
    static Value record() { return Value(std::initializer_list<Field>{}); }

    Kind kind() const { return kind_; }
    explicit operator bool() const { return kind_ != Kind::absent; }  // false: absent. A switch is read with isTrue()
    bool isTrue() const { return kind_ == Kind::boolean && number_ != 0; }
    bool isNumber() const { return kind_ == Kind::number; }
    bool isText() const { return kind_ == Kind::text; }
    bool isList() const { return kind_ == Kind::list; }
    bool isRecord() const { return kind_ == Kind::record; }

    // Numbers are read from texts too, and texts from numbers (shortest form: "1.1", "2").
    std::optional<double> number() const;
    double number(double otherwise) const { return number().value_or(otherwise); }
    long long whole(long long otherwise = 0) const;  // rounded down
    std::string text(std::string_view otherwise = "") const;

    // Lists count from 0, and so does one that comes as a record: {"0": …, "2": …}. Records keep the order of writing.
    Value operator[](std::string_view key) const;
    Value operator[](const char* key) const { return (*this)[std::string_view(key)]; }
    Value operator[](const std::string& key) const { return (*this)[std::string_view(key)]; }
    Value operator[](std::integral auto index) const { return item(size_t(index)); }
    Value at(std::string_view path) const;  // "featureEnabled::offers"
    bool has(std::string_view key) const { return bool((*this)[key]); }
    size_t size() const;  // of a list or record, otherwise 0
    bool empty() const { return size() == 0; }
    std::vector<Value> items() const;  // of a list; of a record its values, keys that are numbers in their order
    const std::vector<Field>& fields() const&;
    std::vector<Field> fields() && { return std::as_const(*this).fields(); }  // for (… : Value::parse(text).fields())

    // Writing makes a record or list of an absent value; a value of another kind stays as it is.
    Value& set(std::string_view key, Value value);  // an absent value takes the field away
    Value& add(Value item);
    void remove(std::string_view key) { set(key, {}); }
    void removeItem(size_t index);
    Value copy() const;  // all the way down

    bool operator==(const Value& other) const;  // equal contents; a number also equals its text

    static Value parse(std::string_view json);  // bad text gives an absent value
    std::string json(bool readable = false) const;
    friend std::ostream& operator<<(std::ostream& out, const Value& value);  // its json: what a failing test tells

private:
    struct Data;
    Value(Kind kind, double number) : kind_(kind), number_(number) {}
    Value item(size_t index) const;

    Kind kind_ = Kind::absent;
    double number_ = 0;
    std::shared_ptr<Data> data_;
};

// The shortest text for a number, at most 14 digits: 2 gives "2", 1.10 gives "1.1".
std::string numberText(double number);
