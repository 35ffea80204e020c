#include "devicemgr/MemoryDetect.h"

#include <unistd.h>

#include "devicemgr/MachineUsage.h"
#include "util/Log.h"

static void LogPrivateMemory() {
    const MachineUsage::Private memory = MachineUsage::GetPrivate();
    LOG(Info) << "pid: " << getpid() << ", PrivateWorkSet: " << memory.workingSet
              << "K, PrivateUsage: " << memory.usage << "K";
}

MemoryDetect::MemoryDetect() : m_timer("MemoryDetect::MemoryDetect", &LogPrivateMemory) {
    constexpr uint64_t kKiB = 1024;
    const MachineUsage::Memory memory = MachineUsage::GetMemory();
    LOG(Info) << "NumberOfProcessors = " << sysconf(_SC_NPROCESSORS_ONLN)
              << ", PageSize = " << sysconf(_SC_PAGESIZE);
    LOG(Info) << "PhysicalTotal: " << memory.total * kKiB
              << ", PhysicalAvailable: " << memory.available * kKiB
              << ", SystemCache: " << memory.systemCache * kKiB;
    LOG(Info) << "CommitTotal: " << memory.commitTotal * kKiB
              << ", CommitLimit: " << memory.commitLimit * kKiB;
    LOG(Info) << "KernelTotal: " << (memory.kernelPaged + memory.kernelNonpaged) * kKiB
              << ", KernelPaged: " << memory.kernelPaged * kKiB
              << ", KernelNonpaged: " << memory.kernelNonpaged * kKiB;
}

void MemoryDetect::StartDetectTimer() {
    constexpr uint32_t kInterval = 60000;  // milliseconds
    m_timer.StartRepeating(kInterval);
}
