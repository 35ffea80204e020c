#include "util/SharedItems.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

/// In a large conference, a change must not take new memory for the whole list each time. So the
/// memory of the previous list is used again, unless a reader still has that list.
TEST(SharedItems, ReuseMemoryWithoutChangingSharedLists) {
    SharedItems<int> items;
    items.Replace({1, 2, 3});
    auto seen = items.Share();
    const int* const memory = seen->data();
    items.Edit()[0] = 4;
    EXPECT_THAT(*seen, ElementsAre(1, 2, 3));

    seen = items.Share();
    items.Edit()[1] = 5;
    EXPECT_EQ(items->data(), memory);
    EXPECT_THAT(*items, ElementsAre(4, 5, 3));
    EXPECT_THAT(*seen, ElementsAre(4, 2, 3));

    const auto kept = items.Share();  // while `seen` is still held as well
    items.Edit().push_back(6);
    EXPECT_THAT(*items, ElementsAre(4, 5, 3, 6));
    EXPECT_THAT(*kept, ElementsAre(4, 5, 3));
    EXPECT_THAT(*seen, ElementsAre(4, 2, 3));
}

}  // namespace
