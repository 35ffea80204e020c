#pragma once

#include <cstdint>
#include <mutex>
#include <set>
#include <string>
#include <vector>

namespace nmx {

/// What people draw on shares, and who has a layer for it. Any thread.
class Drawing {
public:
    struct Point {
        int32_t x = 0;
        int32_t y = 0;
    };

    /// False when it is so already.
    bool SetLayer(const std::string& userId, bool isOn);

    /// A stroke on somebody's share grows until it is done, and then is kept or not.
    void Begin(uint64_t userNo, Point point);
    void Extend(Point point);
    void Finish(bool isKept);

    /// The strokes that lie in the rectangle between two points, at least in part. Valid until the next call.
    const std::vector<uint32_t>& Find(uint64_t userNo, Point one, Point other);
    bool IsAny(uint64_t userNo);
    void Erase(const std::vector<uint32_t>& ids);
    void Clear(uint64_t userNo);
    void Reset();

private:
    struct Stroke {
        uint32_t id = 0;
        uint64_t userNo = 0;
        std::vector<Point> points = {};
    };

    std::mutex m_mutex;
    std::set<std::string> m_layers;
    std::vector<Stroke> m_strokes;
    Stroke m_current;
    uint32_t m_lastId = 0;
    std::vector<uint32_t> m_found;
};

}  // namespace nmx
