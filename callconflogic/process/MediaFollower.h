#pragma once

/// Registers the library's EngineFollower, which reacts to events of the media engines and the devices.
void ConnectMediaFollower();
