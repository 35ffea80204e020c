#include <gtest/gtest.h>

#include "dataconf/DataMemManager.h"

namespace {

/// Guests may have no number. Then a new name must not go to another member without a number.
TEST(DataMembers, NewNameDoesNotGoToAnotherMember) {
    DataMemManager members;
    members.AddMember({.dataUserId = 1, .deviceType = 1, .name = "Anna"});
    const DataMemberInfo* anna = members.UpdateName("", 0, "Ann", {});
    ASSERT_NE(anna, nullptr);
    EXPECT_EQ(anna->name, "Ann");
    members.AddMember({.dataUserId = 2, .deviceType = 1, .name = "Bert"});
    EXPECT_EQ(members.UpdateName("", 0, "Bertram", "Bertie"), nullptr);
    EXPECT_NE(members.UpdateName("", 0, "Ann", "Bert"), nullptr);
    EXPECT_EQ(members.FindMember(2)->name, "Ann");
    EXPECT_EQ(members.UpdateName("", 0, "Anne", "Ann"), nullptr) << "both have this name";
}

}  // namespace
