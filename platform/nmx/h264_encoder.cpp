#include "nmx/h264_encoder.h"

#include <dlfcn.h>

#include "qvo_utils/common_util.h"

namespace nmx {

std::unique_ptr<H264Encoder> H264Encoder::Make(const sorvik::nmx::SRTCLocalRecordParam& param) {
    static const char here = 0;
    const std::string path = commonutil::CommonUtil::GetModulePath(&here) + "/libh264_encoder.so";
    static void* const library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);  // is never unloaded
    using New = H264Encoder*(const sorvik::nmx::SRTCLocalRecordParam&);
    const auto make = library ? reinterpret_cast<New*>(dlsym(library, "NewH264Encoder")) : nullptr;
    return std::unique_ptr<H264Encoder>(make ? make(param) : nullptr);
}

}  // namespace nmx
