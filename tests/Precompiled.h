#pragma once

// What nearly every test uses, compiled once.
#include "game/Precompiled.h"

// Debian's GoogleTest is built without the printers of char8_t that its headers would call.
#pragma push_macro("__cpp_char8_t")
#undef __cpp_char8_t
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#pragma pop_macro("__cpp_char8_t")
