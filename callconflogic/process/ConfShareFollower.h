#pragma once

/// Registers the library's ShareFollower, which reacts to changes of shares.
void ConnectShareFollower();
