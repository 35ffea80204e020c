#pragma once

/// Lets the library follow what the application is told of.
void ConnectFollower();
