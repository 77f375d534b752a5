#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// Notes for those who build levels. Ask the switch before making up a text: nobody reads them in a shipped game.
struct EditorLogger
{
    enum class Level { ERROR, ASSERT, WARNING, LOG, EXCEPTION };
    static inline Level Filter = Level::WARNING;

    static bool EnableLog() { return Filter == Level::LOG; }
    static bool EnableLogWarning() { return Filter == Level::WARNING || Filter == Level::LOG; }
    static bool EnableLogError() { return Filter != Level::EXCEPTION; }

    /// Where the notes go: a level editor, or a test, installs itself here.
    static inline std::function<void(Level, std::string_view)> Sink;

    static void Log(std::string_view message)
    {
        if (Sink) Sink(Level::LOG, message);
    }
    static void LogWarning(std::string_view message)
    {
        if (Sink) Sink(Level::WARNING, message);
    }
    static void LogError(std::string_view message)
    {
        if (Sink) Sink(Level::ERROR, message);
    }
};

}
