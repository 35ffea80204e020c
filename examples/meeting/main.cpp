// Sets the library up, asks its logic thread something, and takes it down again.

#include <qvo/capi.h>

#include <cstdio>
#include <filesystem>
#include <string>

int main() {
    const std::string logs = std::filesystem::temp_directory_path() / "qvo_meeting";
    std::filesystem::create_directories(logs);

    tagQvoConfInitParam param{};
    logs.copy(param.log_path, sizeof param.log_path - 1);
    param.log_level = QVO_LOG_INFO;
    if (const int result = qvo_set_init_param(&param); result != SDKERR_SUCCESS) {
        std::fprintf(stderr, "The library does not start: %d\n", result);
        return 1;
    }
    std::printf("The library runs. Its log is in %s\n", logs.c_str());

    const int answer = qvo_set_platform_type(&param);
    std::printf("A call reached the logic thread and came back with %d\n", answer);

    const int end = qvo_conf_uninit();
    std::printf("The library has ended with %d\n", end);
    return answer == SDKERR_SUCCESS && end == SDKERR_SUCCESS ? 0 : 1;
}
