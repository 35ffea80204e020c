#include "confctrl/record/ffmpeg/NamePicture.h"

#include <pango/pangocairo.h>

#include <atomic>
#include <latch>
#include <memory>
#include <system_error>
#include <thread>
#include <vector>

#include "oko_os_adapter/vesk.h"
#include "util/Log.h"

namespace {

// Names are laid out for a picture of this size, and scaled with it.
constexpr double kNameWidth = 640;
constexpr double kNameHeight = 360;
constexpr double kNameMarginTop = 40;
constexpr double kNameMarginBottom = 40;
constexpr double kFontPixels = 40;
constexpr double kNameGrey = 47 / 255.0;

template <auto Free>
struct Freer {
    template <class T>
    void operator()(T* object) const {
        Free(object);
    }
};
using CairoSurface = std::unique_ptr<cairo_surface_t, Freer<cairo_surface_destroy>>;
using CairoContext = std::unique_ptr<cairo_t, Freer<cairo_destroy>>;
using PangoText = std::unique_ptr<PangoLayout, Freer<g_object_unref>>;
using PangoFont = std::unique_ptr<PangoFontDescription, Freer<pango_font_description_free>>;
using Utf8Text = std::unique_ptr<char, Freer<g_free>>;

/// Pango looks for fonts on threads of its own, and ends the process if one of them cannot be started. That
/// happens in containers and on terminal servers, which limit the number of threads.
bool CanStartThreads() {
    // Pango uses up to four at a time, and the system counts a thread for a moment after its end.
    constexpr size_t kNeeded = 8;
    // The check itself takes threads away from the application, and a recording asks for each picture.
    constexpr uint64_t kPauseMs = 10000;
    static std::atomic<uint64_t> nextCheck = 0;
    if (VESK_GetSysRunTimeEx() < nextCheck) return false;
    std::latch end(1);
    std::vector<std::jthread> threads;
    threads.reserve(kNeeded);
    try {
        while (threads.size() < kNeeded) threads.emplace_back([&end] { end.wait(); });
    } catch (const std::system_error&) {
        LOG(Error) << "no thread is left to draw a name";
        nextCheck = VESK_GetSysRunTimeEx() + kPauseMs;
    }
    end.count_down();
    return threads.size() == kNeeded;
}

void DrawName(cairo_t* context, const std::string& name) {
    const double boxHeight = kNameHeight - kNameMarginTop - kNameMarginBottom;
    const PangoText layout(pango_cairo_create_layout(context));
    const PangoFont font(pango_font_description_from_string("Sans"));
    pango_font_description_set_absolute_size(font.get(), kFontPixels * PANGO_SCALE);
    pango_layout_set_font_description(layout.get(), font.get());
    pango_layout_set_width(layout.get(), static_cast<int>(kNameWidth * PANGO_SCALE));
    pango_layout_set_height(layout.get(), static_cast<int>(boxHeight * PANGO_SCALE));
    pango_layout_set_alignment(layout.get(), PANGO_ALIGN_CENTER);
    pango_layout_set_wrap(layout.get(), PANGO_WRAP_WORD_CHAR);
    pango_layout_set_ellipsize(layout.get(), PANGO_ELLIPSIZE_END);
    const Utf8Text text(g_utf8_make_valid(name.data(), static_cast<gssize>(name.size())));
    pango_layout_set_text(layout.get(), text.get(), -1);

    int textHeight = 0;
    pango_layout_get_pixel_size(layout.get(), nullptr, &textHeight);
    cairo_set_source_rgb(context, 1, 1, 1);
    cairo_move_to(context, 0, kNameMarginTop + (boxHeight - textHeight) / 2);
    pango_cairo_show_layout(context, layout.get());
}

}  // namespace

bool DrawNamePicture(const std::string& name, const I420View& target) {
    if (!target || !CanStartThreads()) return false;
    const CairoSurface surface(cairo_image_surface_create(CAIRO_FORMAT_RGB24, static_cast<int>(target.width),
                                                          static_cast<int>(target.height)));
    const CairoContext context(cairo_create(surface.get()));
    cairo_set_source_rgb(context.get(), kNameGrey, kNameGrey, kNameGrey);
    cairo_paint(context.get());
    cairo_scale(context.get(), target.width / kNameWidth, target.height / kNameHeight);
    DrawName(context.get(), name);
    cairo_surface_flush(surface.get());
    if (cairo_status(context.get()) != CAIRO_STATUS_SUCCESS) {
        LOG(Error) << "name cannot be drawn, err: " << cairo_status_to_string(cairo_status(context.get()));
        return false;
    }
    const auto stride = static_cast<uint32_t>(cairo_image_surface_get_stride(surface.get()));
    YuvUtil::YuvConvert(cairo_image_surface_get_data(surface.get()), stride / 4, YuvUtil::kBgra, target);
    return true;
}
