#pragma once

/// Lets the library follow the media engines and the devices.
void ConnectMediaFollower();
