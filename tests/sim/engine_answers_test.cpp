// Each request that has an answer gets exactly one, whatever its arguments are.

#include <map>
#include <type_traits>

#include "sim/library_double.h"

namespace {

/// Makes an argument of any type: the number, the text, or a record that has nothing but a handle.
struct Anything {
    uint32_t number;
    const char* text;

    template <class T>
    T As() const {
        if constexpr (std::is_same_v<T, const char*>) {
            return text;
        } else if constexpr (std::is_pointer_v<T>) {
            return nullptr;
        } else if constexpr (std::is_arithmetic_v<T>) {
            return static_cast<T>(number);
        } else {
            static std::remove_cvref_t<T> record{};
            if constexpr (requires { record.confHandle; }) record.confHandle = number;
            return record;
        }
    }
};

/// Calls the request. If it takes a handle, that is its first argument.
template <class First, class... Rest>
int Call(int (*request)(First, Rest...), uint32_t handle, const Anything& anything) {
    return request(Anything{handle, anything.text}.As<First>(), anything.As<Rest>()...);
}
int Call(int (*request)(), uint32_t, const Anything&) {
    return request();
}

using Request = int (*)(uint32_t handle, const Anything& anything);

// The given names of these two are misspelt.
constexpr auto oko_confctrl_query_region_control_info = &oko_conctrl_query_region_control_info;
constexpr auto oko_confctrl_query_region_control_info_ex = &oko_conctrl_query_region_control_info_ex;

// A notification answers no request, so its row is empty.
#define ROW(event, record, params, request, points) ROW_OF(request)
#define ROW_OF(...) __VA_OPT__(ROW_OF_REQUEST(__VA_ARGS__))
#define ROW_OF_REQUEST(name) \
    {#name,                  \
     [](uint32_t handle, const Anything& anything) { return Call(oko_confctrl_##name, handle, anything); }},
const std::map<std::string, Request> kRequests = {OKO_CONFCTRL_EVENT_RECORDS(ROW)};
#undef ROW_OF_REQUEST
#undef ROW_OF
#undef ROW

uint32_t CountAnswers(LibraryDouble& library, const std::string& request) {
    uint32_t count = 0;
    for (const uint32_t id : library.Order()) {
        for (const OkoEventRow& row : kOkoEventRows) count += row.event == id && row.request == request;
    }
    return count;
}

/// Most requests have one answer. add_attendee reports its beginning and its outcome. detect_net reports each
/// server, and there is none here. Outside a conference, hang_up_attendee gets another event.
uint32_t Expected(const std::string& request, bool isInConference) {
    if (request == "detect_net" || (request == "hang_up_attendee" && !isInConference)) return 0;
    return request == "add_attendee" && isInConference ? 2 : 1;
}

TEST(Answers, ComeOnceToAHost) {
    LibraryDouble library;
    for (const auto& [name, call] : kRequests) {
        auto conf = sim::World::Get().AddConference({.hostPassword = "h"});
        auto anna = conf.Join("Anna");
        const uint32_t handle = library.Join(conf.Id(), "h");
        library.Forget();
        EXPECT_EQ(call(handle, {1, anna.Id().c_str()}), 0) << name;
        EXPECT_EQ(CountAnswers(library, name), Expected(name, true)) << name;
        conf.End();
        library.Forget();
    }
}

TEST(Answers, ComeOnceOutsideAConference) {
    LibraryDouble library;
    uint32_t handle = 7;  // a handle that was given back is not used again
    for (const auto& [name, call] : kRequests) {
        EXPECT_EQ(call(handle++, {0, ""}), 0) << name;
        EXPECT_EQ(CountAnswers(library, name), Expected(name, false)) << name;
        library.Forget();
    }
}

}  // namespace
