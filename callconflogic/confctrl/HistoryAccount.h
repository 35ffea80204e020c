#pragma once

#include <string>

/// Called when an account has logged in. Until it logs out, ConfHistory adds its conferences to those on this
/// computer, and shows no other account's. Logic thread only.
void SetHistoryAccount(const std::string& account);
