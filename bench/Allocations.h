#pragma once

/// How often memory was asked for since the program started.
long Allocations();
