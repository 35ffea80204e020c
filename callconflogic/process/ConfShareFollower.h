#pragma once

/// Lets the conference follow what is shared in it.
void ConnectShareFollower();
