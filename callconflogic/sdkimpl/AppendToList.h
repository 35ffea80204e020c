#pragma once

#include <memory>
#include <source_location>
#include <vector>

#include "qvo/sdk/list.h"
#include "sdkimpl/ApiCall.h"

/// Appends the items that the getter returns on the logic thread to the application's list, and logs the
/// list's new size under the label. The items are immutable and shared, so a list that can share them copies
/// nothing. Returns 0.
template <class Item>
int AppendToList(QVOSDK::QvoList<Item>* list, std::shared_ptr<const std::vector<Item>> (*getter)(),
                 const char* sizeLabel = nullptr,
                 std::source_location where = std::source_location::current()) {
    if (!list) return SDKERR_SUCCESS;
    auto items = RunApi(getter, nullptr, where);
    if (!items || items->empty()) return SDKERR_SUCCESS;
    list->append(std::move(items));
    if (sizeLabel) LOG_AT(where, Info) << sizeLabel << list->size();
    return SDKERR_SUCCESS;
}
