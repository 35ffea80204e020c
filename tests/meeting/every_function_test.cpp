/*
 * Calls the C API, the interface objects and the private functions with careless arguments, to
 * find calls that crash or hang. Macro lists become two constant tables of names and captureless
 * lambdas. CallEverything walks a table with four kinds of care, runs a preparation before each
 * call and skips what Ends names, since that would change the state for the entries after it. The
 * tests share this loop and differ in the state in which they call the library.
 */
#include <filesystem>
#include <span>

#include "every_function.h"
#include "meeting/user.h"
#include "support/careless.h"
#include "support/hang_guard.h"

// An application may call any function at any time and with anything: it gets an answer.

namespace {

struct Function {
    const char* name;
    void (*call)(Care);
};

auto InterfaceObjects() {
    qvoconflogic::IConfService* service = qvoconflogic::ConfServiceMgr::GetConfService();
    return std::tuple(service, service->GetConfArAssist(), service->GetConfCtrl(), service->GetConfMgr(),
                      service->GetConfShare(), service->GetConfState(), service->GetConfYel(),
                      service->GetDeviceMgr());
}
template <class Result, class Interface, class... Args>
void Call(Result (Interface::*method)(Args...), Care care) {
    // The object is picked by its type, so the tuple must hold each interface type exactly once,
    // or this does not compile.
    CallWith<Args...>(std::bind_front(method, std::get<Interface*>(InterfaceObjects())), care);
}

#define FUNCTION(name) {#name, [](Care care) { Call(&name, care); }},
#define METHOD(interface, name) {#name, [](Care care) { Call(&qvoconflogic::interface::name, care); }},
constexpr Function kFunctions[] = {QVO_EVERY_FUNCTION(FUNCTION) QVO_EVERY_METHOD(METHOD)};
constexpr Function kPrivateFunctions[] = {QVO_EVERY_PRIVATE_FUNCTION(FUNCTION)};
#undef FUNCTION
#undef METHOD

/// What ends the library, and what takes the application's callbacks away.
bool Ends(std::string_view name) {
    return name == "qvo_conf_uninit" || name == "UnInit" ||
           (name.starts_with("Set") && name.ends_with("Callback"));
}

void CallEverything(
    std::span<const Function> functions, const std::function<void()>& prepare = [] {}) {
    for (const Function& function : functions) {
        if (Ends(function.name)) continue;
        for (const Care care : {Care::Nothing, Care::Empty, Care::Endless, Care::Worst}) {
            prepare();
            std::printf("%s %d\n", function.name, int(care));  // the last line names what crashed
            // A crash loses what is still in the buffer of stdout.
            std::fflush(stdout);
            // Created after prepare, so it covers only the call itself.
            const HangGuard guard(function.name);
            function.call(care);
        }
    }
}

class AnyCall : public testing::Test {
protected:
    AnyCall() { std::filesystem::current_path(m_folder.Path()); }
    // Runs before m_folder is destroyed, so the process has left the folder by then.
    ~AnyCall() override { std::filesystem::current_path("/"); }

    TempFolder m_folder;
};

TEST_F(AnyCall, IsAnsweredBeforeTheStartAndAfterTheEnd) {
    for (const bool isAfterTheEnd : {false, true}) {
        if (isAfterTheEnd) qvo_conf_uninit();
        CallEverything(kFunctions);
        CallEverything(kPrivateFunctions);
    }
}

TEST_F(AnyCall, IsAnsweredOutsideAConference) {
    User user;
    CallEverything(kFunctions, sim::Settle);
    CallEverything(kPrivateFunctions, sim::Settle);
}

TEST_F(AnyCall, IsAnsweredInAConference) {
    User user;
    const auto beInAConference = [&] {
        sim::Settle();
        // The call before may have left the conference; only then is a new one joined.
        if (qvo_conf_is_inconf()) return;
        user.Join(sim::World::Get().AddConference());
        User::Wait();
    };
    CallEverything(kFunctions, beInAConference);
    qvo_conf_leave_conf();
    user.Outcomes();
    user.ExpectToJoinAndLeave(sim::World::Get().AddConference());
    CallEverything(kPrivateFunctions, beInAConference);
}

}  // namespace
