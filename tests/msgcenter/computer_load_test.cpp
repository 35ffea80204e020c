// What the application is told of the computer's load.

#include <gmock/gmock.h>

#include <limits>

#include "confctrl/IConference.h"
#include "conffactory/ConfFactory.h"
#include "every_callback.h"
#include "nmx_sdk/stats.h"
#include "nmxadaptor/NMXAdaptor.h"
#include "qvo/private_records.h"
#include "sdkimpl/ConfSDKInterfaceImpl.h"
#include "sim/clock.h"
#include "told/CallbackToQvosdkHelper.h"
#include "told/UIDispatcher.h"

namespace {

using qvoconflogic::CallbackToQvosdkHelper;
using testing::ElementsAre;
using testing::IsEmpty;
using namespace std::chrono_literals;

/// Keeps the reports of resources that run short.
class Warnings final : public EveryCallback<Warnings> {
public:
    // The slot takes a raw pointer, so the destructor must clear it again. Without that, a later
    // report would reach an object that is gone.
    Warnings() { Callback<IQvoConfStateNotifyCallback>().Set(this); }
    ~Warnings() { Callback<IQvoConfStateNotifyCallback>().Set(nullptr); }
    std::vector<std::pair<uint32_t, uint32_t>> told;

private:
    friend EveryCallback<Warnings>;
    // Takes the arguments of whichever callback was called and gives them to Take one by one. For
    // a const pointer to the resource list the plain overload below wins over the template, so
    // that list is kept and other arguments are dropped.
    template <class... Args>
    void Hear(const char*, const Args&... args) {
        (Take(args), ...);
    }
    template <class Value>
    void Take(const Value&) {}
    void Take(const tagResourceUsageChangedInfoList* list) {
        for (uint32_t i = 0; i < list->count; ++i)
            told.emplace_back(list->items[i].type, list->items[i].isExceeded);
    }
};

class ComputerLoad : public testing::Test {
protected:
    ComputerLoad() { sim::Clock::TakeOver(); }

    Warnings warnings;
};

TEST_F(ComputerLoad, InvalidSamplesDoNotChangeTheAverage) {
    // The 60000 milliseconds are the minute over which the test expects the average.
    RunOnLogic("test", [] { CallbackToQvosdkHelper::SetEnvCheckConfig({{0x20101, 80, 60000}}); });
    const auto sample = [](double load) {
        sorvik::nmx::tagGlobalSysInfo info{};
        info.deviceCpu = load;
        RunOnLogic("test", [&] { CallbackToQvosdkHelper::OnSystemInfoNotify(info); });
        sim::Clock::Advance(20s);
    };
    const auto average = [] {
        return RunOnLogic("test", [] {
            return CallbackToQvosdkHelper::GetResourceUsage(RESOURCE_USAGE_AVERAGE,
                                                            &NMXAdaptor::GetSystemInfo)
                .totalCPUUsageRatio;
        });
    };
    sample(100);
    sample(std::numeric_limits<double>::quiet_NaN());
    // A NaN added to the sum would make the average NaN, which equals nothing, so this check would
    // fail. The 0.5 is half of the one valid load of 100 percent.
    EXPECT_FLOAT_EQ(average(), 0.5F);
    for (const double load : {10, 20, 30, 40}) sample(load);  // only the last minute counts: 4 samples
    // The six samples were taken at 0, 20, 40, 60, 80 and 100 seconds. The last four span one
    // minute, and (10 + 20 + 30 + 40) / 4 is 25 percent. The load of 100 from the start must have
    // dropped out.
    EXPECT_FLOAT_EQ(average(), 0.25F);
}

/// Outside conferences, and in those on the RTC engine, nothing is measured without a request.
TEST_F(ComputerLoad, OldMeasurementsAreNotUsed) {
    const auto cpu = [] {
        return RunOnLogic("test", [] {
            const auto measure = [](sorvik::nmx::tagGlobalSysInfo* info) {
                // Differs from the 100 that is notified below, so the result shows whether it
                // comes from the stored sample or from this request.
                info->deviceCpu = 10;
                return 0u;
            };
            return CallbackToQvosdkHelper::GetResourceUsage(RESOURCE_USAGE_AVERAGE, measure)
                .totalCPUUsageRatio;
        });
    };
    RunOnLogic("test", [] {
        sorvik::nmx::tagGlobalSysInfo info{};
        info.deviceCpu = 100;
        CallbackToQvosdkHelper::OnSystemInfoNotify(info);
    });
    EXPECT_FLOAT_EQ(cpu(), 1.0F);
    // After this minute the stored 100 is too old, so the usage has to come from `measure`, whose
    // 10 percent gives 0.1.
    sim::Clock::Advance(60s);
    EXPECT_FLOAT_EQ(cpu(), 0.1F);
}

TEST_F(ComputerLoad, SlowProcessorIsReportedOncePerInterval) {
    RunOnLogic("test", [] {
        GetConfFactory()->SetConfObject(MakeConference(true, CONF_SERVER_NMX));
        // The 3000 MHz are the usual speed to which a limit in percent refers.
        ConfSDKInterfaceImpl::SetCpuAndPcInfo({.coreCount = 4, .uiCpuFrequency = 3000});
    });
    const auto sample = [&](double gigahertz) {
        // Eleven seconds are more than the interval of 10000 milliseconds set in `watch`, so each
        // sample is due for a report of its own.
        sim::Clock::Advance(11s);
        RunOnLogic("test", [=] {
            sorvik::nmx::tagGlobalSysInfo info{};
            info.usCurrentCpuSpeed = gigahertz;
            CallbackToQvosdkHelper::OnSystemInfoNotify(info);
        });
        // Hands over the reports and leaves the list empty, so that each expectation sees those of
        // its own sample.
        return std::exchange(warnings.told, {});
    };
    const auto watch = [](int megahertz, int percent) {
        RunOnLogic("test", [=] {
            // The limit packs two numbers: the percentage above bit 16 and the megahertz in the
            // low 16 bits. The entry of type 7 stands first and must not lead to a report.
            CallbackToQvosdkHelper::SetEnvCheckConfig(
                {{7, 1, 1}, {0x20102, percent << 16 | megahertz, 10000}});
        });
    };
    const auto is = [](uint32_t isExceeded) {
        return ElementsAre(std::pair<uint32_t, uint32_t>(RESOURCE_USAGE_CPU_FREQUENCY, isExceeded));
    };
    EXPECT_THAT(sample(2.1), IsEmpty());  // no limit is set yet
    watch(2000, 0);
    // The samples are in gigahertz and the limit is in megahertz: 2.1 is above 2000, 1.9 is below
    // it.
    EXPECT_THAT(sample(2.1), is(0));
    EXPECT_THAT(sample(1.9), is(1));
    watch(1000, 50);  // half of the usual speed
    // Half of 3000 MHz is 1500, which lies between 1.6 and 1.4. Both samples are above the 1000
    // MHz of the low half, so the second warning can come from the percentage alone.
    EXPECT_THAT(sample(1.6), is(0));
    EXPECT_THAT(sample(1.4), is(1));
    // The factory outlives the test, so the conference has to be taken out again for the tests
    // that follow.
    RunOnLogic("test", [] { GetConfFactory()->DestroyConfObject(); });
}

}  // namespace
