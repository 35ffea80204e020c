#include <filesystem>
#include <span>

#include "every_function.h"
#include "meeting/user.h"
#include "support/careless.h"
#include "support/hang_guard.h"

// An application may call any function at any time and with anything: it gets an answer.

namespace {

/// The arguments of one call. They are gone when the function has returned.
class Arguments {
public:
    Arguments(Care care, bool hasArrays)
        : m_care(care),
          m_number(care == Care::Nothing ? 0
                   : care == Care::Worst ? -1
                                         : 1),
          m_hasArrays(hasArrays) {}

    template <class Argument>
    Argument Make() {
        using Target = std::remove_cvref_t<std::remove_pointer_t<Argument>>;
        if constexpr (records::Number<Argument>) {
            return static_cast<Argument>(m_hasArrays ? std::abs(m_number) : m_number);
        } else if constexpr (std::is_class_v<Argument>) {
            return Spoilt<Argument>(m_care);
        } else if constexpr (std::is_reference_v<Argument>) {
            return *Keep(Spoilt<Target>(m_care));
        } else if (m_care == Care::Nothing || std::is_function_v<Target> || IsInterface<Target>()) {
            return nullptr;
        } else if constexpr (std::is_same_v<Argument, const char*>) {
            return Keep<std::string>(std::string(m_care >= Care::Endless ? 5000 : 0, 'A'))->c_str();
        } else if constexpr (requires(Target list) { list.push_back(nullptr); }) {
            return Keep(ListOfOne(static_cast<const Target*>(nullptr)));
        } else if constexpr (records::Known<Target>) {
            return Keep(Spoilt<Target>(m_care));
        } else if constexpr (!std::is_function_v<Target>) {
            return reinterpret_cast<Argument>(Keep<std::array<uint64_t, 64>>({}));
        }
    }

private:
    template <class Target>
    static constexpr bool IsInterface() {
        if constexpr (requires { sizeof(Target); }) return std::is_abstract_v<Target>;
        return false;
    }
    template <class Object>
    Object* Keep(Object object) {
        const auto kept = std::make_shared<Object>(std::move(object));
        m_kept.push_back(kept);
        return kept.get();
    }

    template <class Item>
    QVOSDK::QvoListImpl<Item> ListOfOne(const QVOSDK::QvoList<Item>*) const {
        const Item item = Spoilt<Item>(m_care);
        QVOSDK::QvoListImpl<Item> list;
        list.push_back(&item);
        return list;
    }
    const Care m_care;
    const int m_number;
    const bool m_hasArrays;
    std::vector<std::shared_ptr<void>> m_kept;
};

template <class Argument>
constexpr bool kIsArray = std::is_pointer_v<Argument> && !std::is_same_v<Argument, const char*>;

template <class... Args, class Function>
void CallWith(Function function, Care care) {
    Arguments arguments(care, (kIsArray<Args> || ...));
    function(arguments.Make<Args>()...);
}
template <class Result, class... Args>
void Call(Result (*function)(Args...), Care care) {
    CallWith<Args...>(function, care);
}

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
            std::fflush(stdout);
            const HangGuard guard(function.name);
            function.call(care);
        }
    }
}

class AnyCall : public testing::Test {
protected:
    AnyCall() { std::filesystem::current_path(m_folder.Path()); }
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
