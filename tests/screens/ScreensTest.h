#pragma once

/// Adds a test Screens.NAME for each popup and page, which docs/add-a-screen.md describes. Once the flags are read.
void RegisterScreenTests();
