/*
 * Checks how the load of the computer is measured and what the engine is told about it. The first
 * tests write files in the format of /proc and /sys into a temporary root and compare the figures
 * read from them. The Overload tests hand loads directly to CpuDetect during a meeting and read
 * its decisions from the calls noted by the engine double. Timing depends on a clock that the
 * tests move, and work for CpuDetect runs on the logic thread.
 */
#include <filesystem>
#include <fstream>

#include "devicemgr/CpuDetect.h"
#include "devicemgr/MemoryDetect.h"
#include "nmx_sdk/stats.h"
#include "process/ModuleInitializer.h"
#include "quality/measured_meeting.h"
#include "qvo/capi/display_records.h"
#include "sim/log_capture.h"
#include "support/comma_locale.h"
#include "support/temp_folder.h"
#include "util/PublicUtil.h"

namespace {

using namespace std::chrono_literals;
using testing::DoubleEq;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Optional;

/// Files in place of /proc and /sys, with the content that a test writes.
class Machine {
public:
    // The root is static and outlives this object, so the destructor sets it back. Otherwise later
    // readings would look in a folder that is gone.
    Machine() { MachineUsage::SetRoot(m_root.Path()); }
    ~Machine() { MachineUsage::SetRoot(""); }

    void Write(const std::string& path, const std::string& text) const {
        const std::filesystem::path file = m_root.Path() + path;
        // The path argument lets the compiler find this function in std::filesystem without a
        // prefix.
        create_directories(file.parent_path());
        std::ofstream(file) << text;
    }

private:
    TempFolder m_root;
};

TEST(MachineUsage, IsTheHigherOfMachineAndContainer) {
    UseCommaLocale(' ');
    sim::Clock::TakeOver();
    const Machine machine;
    MachineUsage usage;
    EXPECT_EQ(usage.Cpu(), std::nullopt);
    machine.Write("/proc/stat", "cpu  100 0 100 800 0 0 0 0 0 0\ncpu0 1 2 3\n");
    // The counters are sums since the start of the machine, so a first reading gives nothing to
    // compare with.
    EXPECT_EQ(usage.Cpu(), std::nullopt);
    machine.Write("/proc/stat", "cpu  110 0 110 880 0 0 0 0 0 0\n");
    // The sum of the counters went from 1000 to 1100 and the idle part from 800 to 880. So 20 of
    // 100 ticks were busy.
    EXPECT_THAT(usage.Cpu(), Optional(DoubleEq(20)));

    // The process may use half a processor, in a control group of its own.
    machine.Write("/proc/self/cgroup", "0::/qvo\n");
    machine.Write("/sys/fs/cgroup/qvo/cpu.max", "50000 100000\n");
    machine.Write("/sys/fs/cgroup/qvo/cpu.stat", "usage_usec 1000000\nuser_usec 5\n");
    // This reading is the starting point for the counter of the control group.
    usage.Cpu();
    machine.Write("/sys/fs/cgroup/qvo/cpu.stat", "usage_usec 1400000\nuser_usec 5\n");
    sim::Clock::Advance(1s);
    // The group used 400,000 of the 1,000,000 microseconds that passed, which is 40% of one
    // processor and 80% of the half it may use. /proc/stat has not changed and adds nothing.
    EXPECT_THAT(usage.Cpu(), Optional(DoubleEq(80)));
    // With "max" there is no limit to compare with, and the counters of the machine still stand,
    // so no figure is left.
    machine.Write("/sys/fs/cgroup/qvo/cpu.max", "max 100000\n");
    sim::Clock::Advance(1s);
    EXPECT_EQ(usage.Cpu(), std::nullopt);
}

TEST(MachineUsage, KnowsTheMemoryOfAContainer) {
    const Machine machine;
    EXPECT_EQ(MachineUsage::GetMemory().total, 0u);
    machine.Write("/proc/meminfo", "MemTotal:  8000 kB\nMemFree: 1 kB\nMemAvailable:   3000 kB\n");
    EXPECT_EQ(MachineUsage::GetMemory().total, 8000u);
    EXPECT_EQ(MachineUsage::GetMemory().available, 3000u);
    machine.Write("/sys/fs/cgroup/memory.max", "max\n");
    EXPECT_EQ(MachineUsage::GetMemory().total, 8000u);
    // The files of the group count in bytes and the result in kB: a limit of 2000 less 1500 in use
    // leaves 500, and both are below the figures of the machine.
    machine.Write("/sys/fs/cgroup/memory.max", std::to_string(2000 * 1024));
    machine.Write("/sys/fs/cgroup/memory.current", std::to_string(1500 * 1024));
    EXPECT_EQ(MachineUsage::GetMemory().total, 2000u);
    EXPECT_EQ(MachineUsage::GetMemory().available, 500u);
}

TEST(MemoryDetect, LogsThePrivateMemoryOnceAMinute) {
    sim::Clock::TakeOver();
    const Machine machine;
    // The working set is the 100 kB in memory, and the usage adds the 20 kB swapped out: 120K.
    machine.Write("/proc/self/status", "Name: meeting\nRssAnon:   100 kB\nVmSwap:  20 kB\n");
    const sim::LogCapture log;
    auto detect = RunOnLogic("test", [] {
        auto made = std::make_shared<MemoryDetect>();
        made->StartDetectTimer();
        return made;
    });
    const auto linesAfter = [&](std::chrono::seconds time) {
        sim::Clock::Advance(time);
        // The timer's work runs on the logic thread, so the lines are counted after that is idle.
        MsgMainThreadMgr::GetInstance().WaitUntilIdle();
        return log.Count(", PrivateWorkSet: 100K, PrivateUsage: 120K");
    };
    EXPECT_EQ(linesAfter(59s), 0u);
    EXPECT_EQ(linesAfter(1s), 1u);
    // Once the object is gone its timer must be silent, so the next minute adds no line.
    RunOnLogic("test", [&] { detect.reset(); });
    EXPECT_EQ(linesAfter(60s), 1u);
}

class Overload : public JoinedMeeting {
protected:
    Overload() {
        OnLogic([] { CpuDetect::GetInstance().SetEnableCpuAutoControl(1); });
    }
    /// What the library tells the engine after each of these loads: "-" to do less, "+" to do more, "." if
    /// it tells nothing.
    std::string Decisions(std::vector<double> loads) {
        std::string decisions;
        for (const double load : loads) {
            const auto calls = EngineHearsAfter([&] {
                sorvik::nmx::tagGlobalSysInfo info{};
                info.deviceCpu = load;
                CpuDetect::GetInstance().AsyncSystemInfoNotify(info);
            });
            // The first call decides: result 1 is a rise, and whatever else the engine hears
            // counts as a reduction.
            decisions += calls.empty() ? '.' : calls[0] == "CpuAutoControlResult 1" ? '+' : '-';
        }
        return decisions;
    }

    // No files are written here, so the load of the real computer cannot disturb the decisions.
    const Machine m_idle;
};

TEST_F(Overload, ReducesTheEnginesWorkAndDelaysTheNextRise) {
    // It takes two high loads in a row. The 89 is not high enough and breaks the first run.
    EXPECT_EQ(Decisions({95, 89, 95, 95}), "...-");
    EXPECT_EQ(Decisions({60, 60}), ".+");
    EXPECT_EQ(Decisions({95, 95}), ".-");
    // A rise that was soon followed by a reduction doubles the wait for the next one: two low
    // loads at first, then four, then eight.
    EXPECT_EQ(Decisions({60, 60, 60, 60}), "...+");
    EXPECT_EQ(Decisions({95, 95}), ".-");
    EXPECT_EQ(Decisions({60, 60, 60, 60, 60, 60, 60, 60}), ".......+");
    EXPECT_EQ(Decisions({60, 60, 60, 60, 60, 60, 60, 60}),
              ".......+");  // after the second "+" in a row, the next wait is as short as at first
    // A load of 75 also allows a rise, but after four loads, where 60 needed two at first.
    EXPECT_EQ(Decisions({75, 75, 75, 75}), "...+");
    // A negative load and NAN count as low, and an absurdly large one as high.
    EXPECT_EQ(Decisions({-1, NAN, 1e9, 1e9}), ".+.-");
}

TEST_F(Overload, TakesPrecedenceOverTheOtherThresholds) {
    OnLogic([] { CpuDetect::GetInstance().SetCpuAutoControlParam(50, 75, 69); });
    // With the thresholds set above, 60 is already too much, though it led to a rise in the test
    // before.
    EXPECT_EQ(Decisions({60, 60}), ".-");
    EXPECT_THAT(EngineHearsAfter([] { CpuDetect::GetInstance().SetEnableCpuAutoControl(0); }),
                ElementsAre("CpuAutoControlResult 2"));
    // The control is off already, so the engine is not told again.
    EXPECT_THAT(EngineHearsAfter([] { CpuDetect::GetInstance().SetEnableCpuAutoControl(0); }), IsEmpty());
}

TEST_F(Overload, AllowsTenRisesInARow) {
    std::string rises;
    for (int i = 0; i < 12; ++i) rises += Decisions({10, 10});
    // Twelve pairs of low loads would be enough for twelve rises, but the last two are held back.
    // The reduction below makes rises possible again, after the longer wait of four loads.
    EXPECT_EQ(std::ranges::count(rises, '+'), 10);
    EXPECT_EQ(Decisions({95, 95, 10, 10, 10, 10}), ".-...+");
}

TEST_F(Overload, IsIgnoredOnAWeakProcessorWithHighResolution) {
    OnLogic([] { ModuleInitializer::GetInstance().SetCpuLevel(CPU_LEVEL_MIDDLE); });
    PublicUtil::SetVideoResolutionMode(QVO_VIDEO_RESOLUTION_720P);
    // Here the weak processor together with 720p keeps high loads from having an effect. With the
    // level raised to high below, the same loads count again.
    EXPECT_EQ(Decisions({95, 95}), "..");
    EXPECT_THAT(EngineHearsAfter([] { CpuDetect::GetInstance().EnableHighResolution(); }),
                ElementsAre("CpuAutoControlResult 2"));
    OnLogic([] { ModuleInitializer::GetInstance().SetCpuLevel(CPU_LEVEL_HIGH); });
    EXPECT_EQ(Decisions({95, 95}), ".-");
    EXPECT_THAT(EngineHearsAfter([] { CpuDetect::GetInstance().EnableHighResolution(); }), IsEmpty());
}

}  // namespace
