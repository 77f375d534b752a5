#pragma once

#include "engine/core/AnyThreadEvent.h"

#include <array>
#include <exception>
#include <functional>
#include <source_location>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>

namespace Engine
{

/// In the order in which a filter lets them through; Silent is only ever a filter.
enum class LogLevel { Verbose, Log, Debug, Warning, Error, Info, Assert, Critical, Silent };

/// The console: what the engine has to say (which file is damaged, which reference leads nowhere) and what the game's
/// loggers write. It knows messages, warnings and errors. Any thread may write.
struct Log
{
    static void Info(std::string_view text) { Say(LogLevel::Log, text); }
    static void Warning(std::string_view text) { Say(LogLevel::Warning, text); }
    static void Error(std::string_view text) { Say(LogLevel::Error, text); }
    static void Say(LogLevel level, std::string_view text);

    static void ToStandardError(LogLevel level, std::string_view text);
    [[clang::no_destroy]] static inline std::function<void(LogLevel, std::string_view)> Sink = ToStandardError;

    /// Off, it takes nothing from anybody.
    static inline std::atomic<bool> Enabled = true;

    /// Each message with its level, its text and, where that is asked for, the calls that led to it.
    [[clang::no_destroy]] static inline AnyThreadEvent<LogLevel, std::string_view, std::string_view> Heard;
    static void SetCallStack(LogLevel level, bool isWanted);
};

/// The running calls, a line each, without the innermost ones that are skipped.
std::string CallStack(int skipped = 0);
std::string CallStack(std::span<void* const> frames);

/// The type and text of a caught failure, and the operation in which it ended.
std::string Describe(const std::exception_ptr& failure);
std::string Describe(const std::exception_ptr& failure, const std::source_location& where);

/// The type's name as it is written in code.
std::string FullName(const std::type_info& type);
/// The same without namespace and enclosing class.
std::string ShortName(const std::type_info& type);

/// The function's plain name, without class, parameters or the lambda in it: "Fill".
std::string_view PlainName(const std::source_location& where);

/// The path of the file below the project's folder: "match3/model/Board.cpp".
std::string_view SourceFile(const std::source_location& where);

}
