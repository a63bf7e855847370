#include "platform/desktop/photos.h"

#include <gtk/gtk.h>

#include "platform/desktop/glib.h"
#include "platform/files.h"
#include "platform/screen.h"

namespace {
class DesktopPhotos : public PhotoLibrary {
    GlibRef<GtkFileChooserNative> chooser_;
    Callback<const std::string&> done_;

    static void onResponse(GtkNativeDialog* dialog, int response, gpointer self) {
        char* file =
            response == GTK_RESPONSE_ACCEPT ? gtk_file_chooser_get_filename(GTK_FILE_CHOOSER(dialog)) : nullptr;
        auto done = std::exchange(static_cast<DesktopPhotos*>(self)->done_, {});
        if (!file) return loop->post([done] { done(""); });
        std::string photo = file, upright = files->path("__photo.jpg", Folder::temporary);
        g_free(file);
        removeFile(upright);
        loop->employ([=](auto&) {
            makeUpright(photo, upright);
            return Callback<>([=] {
                screen->forget(upright);
                done(upright);
            });
        });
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

void makeUpright(const std::string& photo, const std::string& file) {
    int width = 0, height = 0;
    gdk_pixbuf_get_file_info(photo.c_str(), &width, &height);
    int side = std::min(std::max(width, height), 2048);
    if (!side) return;
    GlibRef<GdkPixbuf> read(gdk_pixbuf_new_from_file_at_size(photo.c_str(), side, side, nullptr));
    if (!read) return;
    GlibRef<GdkPixbuf> upright(gdk_pixbuf_apply_embedded_orientation(read.get()));
    gdk_pixbuf_save(upright.get(), file.c_str(), "jpeg", nullptr, "quality", "95", nullptr);
}

std::unique_ptr<PhotoLibrary> openPhotoLibrary() { return std::make_unique<DesktopPhotos>(); }
