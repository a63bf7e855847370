#include "platform/desktop/photos.h"

#include <gtk/gtk.h>

#include "platform/desktop/glib.h"

namespace {
class DesktopPhotos : public PhotoLibrary {
    GlibRef<GtkFileChooserNative> chooser_;
    Callback<const std::string&> done_;

    static void onResponse(GtkNativeDialog* dialog, int response, gpointer self) {
        char* file =
            response == GTK_RESPONSE_ACCEPT ? gtk_file_chooser_get_filename(GTK_FILE_CHOOSER(dialog)) : nullptr;
        loop->post([done = std::exchange(static_cast<DesktopPhotos*>(self)->done_, {}),
                       chosen = std::string(file ? file : "")] { done(chosen); });
        g_free(file);
    }

public:
    ~DesktopPhotos() override {
        if (chooser_) g_signal_handlers_disconnect_by_data(chooser_.get(), this);
    }
    void pick(const Box&, Callback<const std::string&> done) override {
        gdk_set_allowed_backends("x11");
        if (!gtk_init_check(nullptr, nullptr)) return loop->post([done] { done(""); });
        done_ = std::move(done);
        chooser_.reset(gtk_file_chooser_native_new(nullptr, nullptr, GTK_FILE_CHOOSER_ACTION_OPEN, nullptr, nullptr));
        GtkFileFilter* pictures = gtk_file_filter_new();
        gtk_file_filter_add_pixbuf_formats(pictures);
        gtk_file_chooser_set_filter(GTK_FILE_CHOOSER(chooser_.get()), pictures);
        if (const char* folder = g_get_user_special_dir(G_USER_DIRECTORY_PICTURES))
            gtk_file_chooser_set_current_folder(GTK_FILE_CHOOSER(chooser_.get()), folder);
        g_signal_connect(chooser_.get(), "response", G_CALLBACK(onResponse), this);
        gtk_native_dialog_show(GTK_NATIVE_DIALOG(chooser_.get()));
    }
};
}  // namespace

std::unique_ptr<PhotoLibrary> openPhotoLibrary() { return std::make_unique<DesktopPhotos>(); }
