// Only a program can own the precompiled header that all tests share. This is its source.
