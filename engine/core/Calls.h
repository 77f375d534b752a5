#pragma once

#include <exception>
#include <source_location>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>

// What logs and reports tell of the program's own code.

namespace Engine
{

/// The running calls, a line each, without the innermost ones that are skipped. Finding a name takes long the first time.
std::string CallStack(int skipped = 0, int most = 64);
std::string CallStack(std::span<void* const> frames);
/// Those that led to a caught failure, innermost first; empty when it is long ago.
std::string CallStack(const std::exception& failure);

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
