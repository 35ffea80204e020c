#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

struct PictureArea {
    uint32_t x = 0;
    uint32_t y = 0;
    uint32_t width = 0;
    uint32_t height = 0;

    bool operator==(const PictureArea&) const = default;
};

/// An I420 picture, or a part of one, in memory that belongs to another object.
template <class Byte>
struct I420Of {
    Byte* y = nullptr;
    Byte* u = nullptr;
    Byte* v = nullptr;
    int strideY = 0;
    int strideUV = 0;
    uint32_t width = 0;
    uint32_t height = 0;

    /// For planes that lie one after another, without gaps. If a size is odd, the last column or row is left
    /// out.
    static I420Of Packed(Byte* data, uint32_t width, uint32_t height) {
        const size_t luma = size_t{width} * height;
        const size_t chroma = size_t{width / 2} * (height / 2);
        const int stride = static_cast<int>(width);
        return {data, data + luma, data + luma + chroma, stride, stride / 2, width & ~1U, height & ~1U};
    }

    /// Empty if the area does not lie inside.
    I420Of Part(const PictureArea& area) const {
        if (area.x > width || area.width > width - area.x || area.y > height ||
            area.height > height - area.y) {
            return {};
        }
        const ptrdiff_t chroma = ptrdiff_t{area.y / 2} * strideUV + area.x / 2;
        return {y + ptrdiff_t{area.y} * strideY + area.x,
                u + chroma,
                v + chroma,
                strideY,
                strideUV,
                area.width,
                area.height};
    }

    explicit operator bool() const { return y && width > 0 && height > 0; }
    operator I420Of<const Byte>() const { return {y, u, v, strideY, strideUV, width, height}; }
};
using I420View = I420Of<uint8_t>;
using I420Source = I420Of<const uint8_t>;

constexpr size_t I420Size(uint32_t width, uint32_t height) {
    return size_t{width} * height + 2 * size_t{width / 2} * (height / 2);
}

/// A picture with memory of its own, which is reused when the size changes.
class I420Picture {
public:
    I420Picture() = default;
    I420Picture(uint32_t width, uint32_t height) { Resize(width, height); }

    void Resize(uint32_t width, uint32_t height) {
        m_width = width;
        m_height = height;
        m_data.resize(I420Size(width, height));
    }
    I420View View() { return I420View::Packed(m_data.data(), m_width, m_height); }
    I420Source View() const { return I420Source::Packed(m_data.data(), m_width, m_height); }
    const std::vector<uint8_t>& Data() const { return m_data; }

private:
    std::vector<uint8_t> m_data;
    uint32_t m_width = 0;
    uint32_t m_height = 0;
};

struct YuvColor {
    uint8_t y;
    uint8_t u;
    uint8_t v;
};

/// Draws into I420 pictures. Without a source or a target nothing happens. Any thread.
class YuvUtil {
public:
    static constexpr YuvColor kBackground{42, 128, 128};  ///< where nothing is shown
    static constexpr YuvColor kBlack{0, 128, 128};

    static void YuvClear(const I420View& target, const YuvColor& color = kBackground);
    /// Copies what both have room for.
    static void YuvCopy(const I420Source& source, const I420View& target);

    enum Filter { kFast, kSmooth };
    static void YuvScale(const I420Source& source, const I420View& target, Filter filter = kFast);

    enum PixelOrder { kBgra, kRgba };
    /// The target has the picture's size, rounded down to even numbers.
    static void YuvConvert(const uint8_t* pixels, uint32_t width, PixelOrder order, const I420View& target);

    /// The largest area in the middle of a frame that a picture of this size fills undistorted.
    static PictureArea CalcFitRect(uint32_t frameWidth, uint32_t frameHeight, uint32_t width,
                                   uint32_t height);
};
