/*
 * Turns the build's preprocessor flags into compile-time constants that ordinary code can branch
 * on; the platform flags derive from Target alone, the develop flag from NDEBUG.
 */
#pragma once

#include "engine/core/Vector.h"

#include <string_view>

namespace Q7NModule::Utility
{

/// What kind of build this is.
struct Define
{
#ifdef NDEBUG
    static constexpr bool IS_DEPLOY = true;
#else
    static constexpr bool IS_DEPLOY = false;
#endif

    /// The phone's build is the one that ships; cmake -DBUILD_TARGET=Linux, for one, makes another.
    enum class BuildTarget { Android, IOS, OSX, Windows, Linux };
#ifdef BUILD_TARGET
    // The macro expands to a bare enumerator name, so a value outside the enum above stops
    // compilation.
    static constexpr BuildTarget Target = BuildTarget::BUILD_TARGET;
#else
    static constexpr BuildTarget Target = BuildTarget::Android;
#endif
    static constexpr bool IS_ANDROID = Target == BuildTarget::Android, IS_IOS = Target == BuildTarget::IOS;
    // Standalone is whatever is neither phone: OSX, Windows and Linux.
    static constexpr bool IS_DEVELOP = !IS_DEPLOY, IS_EDITOR = false, IS_STANDALONE = !IS_ANDROID && !IS_IOS;
    static constexpr bool IS_ANDROID_DEVICE = IS_ANDROID, IS_IOS_DEVICE = IS_IOS, IS_STANDALONE_DEVICE = IS_STANDALONE;
};

struct Constants
{
    static constexpr std::string_view TestDBPath = "TestDB";
    static constexpr Engine::Color Transparent{1, 1, 1, 0}, DarkTransparent{0, 0, 0, 0}, HalfTransparent{1, 1, 1, 0.5f};
};

}
