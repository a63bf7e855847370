#pragma once
#include <gio/gio.h>

#include <functional>
#include <memory>
#include <string>

struct Unref {
    void operator()(gpointer object) const { g_object_unref(object); }
};
template <class T>
using GlibRef = std::unique_ptr<T, Unref>;

// A call that answers later takes `onReady, ready(function)`: the function then gets the result, once.
using Ready = std::function<void(GAsyncResult*)>;
inline gpointer ready(Ready f) { return new Ready(std::move(f)); }
inline void onReady(GObject*, GAsyncResult* result, gpointer function) {
    std::unique_ptr<Ready> f(static_cast<Ready*>(function));
    (*f)(result);
}

struct GlibError {
    GError* error = nullptr;
    GlibError() = default;
    GlibError(const GlibError&) = delete;
    ~GlibError() { g_clear_error(&error); }
    GError** operator&() { return &error; }
    explicit operator bool() const { return error; }
    std::string text() const { return error ? error->message : ""; }
};
