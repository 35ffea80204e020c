/*
 * Turns a zone's index into its UTC offset by searching a table of runs for the first one that
 * reaches the index.
 */
#include "util/ConstTables.h"

#include "oko_os_adapter/vesk.h"

namespace {

constexpr int64_t kSecondsPerMinute = 60;

/// Successive zones with the same offset.
struct ZoneRun {
    // The highest index of the run, inclusive. A run starts after the previous entry's last, so
    // the table must ascend: index 6 passes {5, -28800} and gets -25200 from {7, -25200}.
    uint32_t last;
    int32_t offset;
};
constexpr ZoneRun kZones[] = {
    {1, -43200},  {2, -39600},  {3, -36000},  {4, -32400},  {5, -28800},  {7, -25200}, {11, -21600},
    {14, -18000}, {17, -14400}, {18, -10800}, {19, -12600}, {21, -10800}, {22, -7200}, {24, -3600},
    {26, 0},      {31, 3600},   {37, 7200},   {41, 10800},  {42, 12600},  {44, 14400}, {45, 16200},
    {47, 18000},  {48, 19800},  {49, 20700},  {52, 21600},  {53, 23400},  {55, 25200}, {59, 28800},
    {62, 32400},  {64, 34200},  {69, 36000},  {70, 39600},  {72, 43200},  {73, 46800}, {74, 32400},
    {75, 0},      {76, 14400},  {77, 43200}};

}  // namespace

std::optional<int64_t> tables::TimeZoneOffset(uint32_t index) {
    if (index == 0) return -kSecondsPerMinute * VESK_GetTimezone();
    for (const ZoneRun& run : kZones) {
        if (index <= run.last) return run.offset;
    }
    return std::nullopt;
}
