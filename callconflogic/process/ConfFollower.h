#pragma once

/// Registers the library's Follower, which reacts to changes that the application is told of.
void ConnectFollower();
