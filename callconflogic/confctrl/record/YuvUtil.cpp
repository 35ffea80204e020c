/*
 * Fills, copies, scales and converts I420 pictures through libyuv, and works out where a picture
 * fits undistorted into a frame. The drawing functions write into memory that the caller owns,
 * keep no state, and return without drawing if a source or target is empty. To show a picture in a
 * frame of another shape, a caller passes the area from CalcFitRect through Part to YuvScale.
 */
#include "confctrl/record/YuvUtil.h"

#include <libyuv.h>

#include <algorithm>

void YuvUtil::YuvClear(const I420View& target, const YuvColor& color) {
    if (!target) return;
    libyuv::I420Rect(target.y, target.strideY, target.u, target.strideUV, target.v, target.strideUV, 0, 0,
                     static_cast<int>(target.width), static_cast<int>(target.height), color.y, color.u,
                     color.v);
}

void YuvUtil::YuvCopy(const I420Source& source, const I420View& target) {
    if (!source || !target) return;
    // The smaller width and height win, counted from the top left corner. Nothing is scaled, and
    // what the target has beyond that keeps its old content.
    libyuv::I420Copy(source.y, source.strideY, source.u, source.strideUV, source.v, source.strideUV, target.y,
                     target.strideY, target.u, target.strideUV, target.v, target.strideUV,
                     static_cast<int>(std::min(source.width, target.width)),
                     static_cast<int>(std::min(source.height, target.height)));
}

void YuvUtil::YuvScale(const I420Source& source, const I420View& target, Filter filter) {
    if (!source || !target) return;
    libyuv::I420Scale(source.y, source.strideY, source.u, source.strideUV, source.v, source.strideUV,
                      static_cast<int>(source.width), static_cast<int>(source.height), target.y,
                      target.strideY, target.u, target.strideUV, target.v, target.strideUV,
                      static_cast<int>(target.width), static_cast<int>(target.height),
                      filter == kSmooth ? libyuv::kFilterBilinear : libyuv::kFilterNone);
}

void YuvUtil::YuvConvert(const uint8_t* pixels, uint32_t width, PixelOrder order, const I420View& target) {
    if (!pixels || !target) return;
    // libyuv names the orders by their 32-bit words.
    const auto convert = order == kRgba ? libyuv::ABGRToI420 : libyuv::ARGBToI420;
    // The rows of the source must follow each other without gaps, since its stride is taken as
    // width * 4 bytes. The target's size decides how much is read.
    convert(pixels, static_cast<int>(width * 4), target.y, target.strideY, target.u, target.strideUV,
            target.v, target.strideUV, static_cast<int>(target.width), static_cast<int>(target.height));
}

PictureArea YuvUtil::CalcFitRect(uint32_t frameWidth, uint32_t frameHeight, uint32_t width, uint32_t height) {
    PictureArea area{0, 0, frameWidth, frameHeight};
    if (width == 0 || height == 0) return area;
    // The shapes are compared without a division. `asHigh / height` is the width of the picture when it is as
    // high as the frame, and `asWide / width` its height when it is as wide.
    const uint64_t asWide = uint64_t{frameWidth} * height;
    const uint64_t asHigh = uint64_t{frameHeight} * width;
    // At most one side shrinks. A 640x480 picture in a 1280x720 frame gives 460800 < 614400, so
    // the width becomes 460800 / 480 = 960 and x becomes 160.
    if (asHigh < asWide) area.width = static_cast<uint32_t>(asHigh / height);
    if (asHigh > asWide) area.height = static_cast<uint32_t>(asWide / width);
    area.x = (frameWidth - area.width) / 2;
    area.y = (frameHeight - area.height) / 2;
    area.width &= ~1U;
    area.height &= ~1U;
    return area;
}
