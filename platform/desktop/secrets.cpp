#include "platform/desktop/secrets.h"

#include <fcntl.h>
#include <libsecret/secret.h>
#include <unistd.h>

#include "platform/callback.h"
#include "platform/desktop/glib.h"

namespace {
class FileSecrets : public Secrets {
    std::string file_;
    Value known_;

    void save() { writePrivateFile(file_, known_.json()); }

public:
    explicit FileSecrets(std::string file) : file_(std::move(file)) {
        known_ = Value::parse(readFile(file_).value_or(""));
        if (known_.isRecord()) return;
        known_ = Value::record();
        if (fileSize(file_) > 0) setAside(file_);
    }
    void set(const std::string& name, const std::string& secret) override {
        known_.set(name, secret);
        save();
    }
    std::optional<std::string> get(const std::string& name) override {
        return known_.has(name) ? std::optional(known_[name].text()) : std::nullopt;
    }
    void remove(const std::string& name) override {
        if (!known_.has(name)) return;
        known_.remove(name);
        save();
    }
};

const SecretSchema schema = {.name = "casino.secret",
    .flags = SECRET_SCHEMA_NONE,
    .attributes = {{"app", SECRET_SCHEMA_ATTRIBUTE_STRING}, {"name", SECRET_SCHEMA_ATTRIBUTE_STRING}}};

// Keeps a copy of what the keyring holds for this app, so that reading never waits. What is written is there when the
// call returns: the app may be killed the next moment.
class KeyringSecrets : public MemorySecrets {
    std::string app_;
    GMainContext* context_ = g_main_context_new();

    // Runs this and nothing else until it is done, or for a second.
    void complete(const std::function<void(GCancellable* patience, Callback<> done)>& begin) {
        g_main_context_push_thread_default(context_);
        GlibRef<GCancellable> patience(g_cancellable_new());
        GSource* timer = g_timeout_source_new(1000);
        g_source_set_callback(
            timer, [](gpointer patience) -> gboolean { return g_cancellable_cancel(G_CANCELLABLE(patience)), false; },
            patience.get(), nullptr);
        g_source_attach(timer, context_);
        bool isDone = false;
        begin(patience.get(), [&] { isDone = true; });
        while (!isDone) g_main_context_iteration(context_, true);
        g_source_destroy(timer);
        g_source_unref(timer);
        g_main_context_pop_thread_default(context_);
    }

    struct Attributes {
        GHashTable* table = g_hash_table_new_full(g_str_hash, g_str_equal, g_free, g_free);
        explicit Attributes(const std::string& app, const std::string& name = "") {
            g_hash_table_insert(table, g_strdup("app"), g_strdup(app.c_str()));
            if (!name.empty()) g_hash_table_insert(table, g_strdup("name"), g_strdup(name.c_str()));
        }
        ~Attributes() { g_hash_table_unref(table); }
    };

    void read(SecretItem* item) {
        GHashTable* attributes = secret_item_get_attributes(item);
        auto* name = static_cast<const char*>(g_hash_table_lookup(attributes, "name"));
        if (SecretValue* value = secret_item_get_secret(item)) {
            if (auto* text = secret_value_get_text(value); text && name) MemorySecrets::set(name, text);
            secret_value_unref(value);
        }
        g_hash_table_unref(attributes);
    }

    // The keyring is asked whether it is open, then for all secrets of this app.
    void ask(GCancellable* patience, std::function<void(bool)> done) {
        secret_collection_for_alias(nullptr, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, patience, onReady,
            ready([this, patience, done](GAsyncResult* result) {
                GlibRef<SecretCollection> keyring(secret_collection_for_alias_finish(result, nullptr));
                if (!keyring || secret_collection_get_locked(keyring.get())) return done(false);
                auto flags = SecretSearchFlags(SECRET_SEARCH_ALL | SECRET_SEARCH_LOAD_SECRETS);
                secret_service_search(nullptr, &schema, Attributes(app_).table, flags, patience, onReady,
                    ready([this, done](GAsyncResult* result) {
                        GlibError error;
                        GList* items = secret_service_search_finish(nullptr, result, &error);
                        for (GList* item = items; item; item = item->next) read(SECRET_ITEM(item->data));
                        g_list_free_full(items, g_object_unref);
                        done(!error);
                    }));
            }));
    }

public:
    explicit KeyringSecrets(std::string app) : app_(std::move(app)) {}
    ~KeyringSecrets() override {
        secret_service_disconnect();
        g_main_context_unref(context_);
    }

    bool load() {
        std::string runtime = g_get_user_runtime_dir();
        if (!g_getenv("DBUS_SESSION_BUS_ADDRESS") && !fileExists(runtime + "/bus")) return false;
        bool isOpen = false;
        complete([&](GCancellable* patience, Callback<> done) {
            ask(patience, [&isOpen, done](bool answer) {
                isOpen = answer;
                done();
            });
        });
        return isOpen;
    }

    void set(const std::string& name, const std::string& secret) override {
        MemorySecrets::set(name, secret);
        complete([&](GCancellable* patience, Callback<> done) {
            secret_password_storev(&schema, Attributes(app_, name).table, SECRET_COLLECTION_DEFAULT, app_.c_str(),
                secret.c_str(), patience, onReady, ready([done](GAsyncResult*) { done(); }));
        });
    }
    void remove(const std::string& name) override {
        MemorySecrets::remove(name);
        complete([&](GCancellable* patience, Callback<> done) {
            secret_password_clearv(
                &schema, Attributes(app_, name).table, patience, onReady, ready([done](GAsyncResult*) { done(); }));
        });
    }
};
}  // namespace

std::unique_ptr<Secrets> openSecrets(const std::string& file, const std::string& appId) {
    if (!fileExists(file)) {
        auto keyring = std::make_unique<KeyringSecrets>(appId);
        if (keyring->load()) return keyring;
    }
    return std::make_unique<FileSecrets>(file);
}
