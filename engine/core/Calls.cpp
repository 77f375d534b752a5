/*
 * Names the function in which a reported exception was thrown. The __cxa_throw at the end notes
 * the running calls of a throw in a small ring; Describe and CallStack find them again by the
 * exception object's address. The addresses become names through dladdr or the program's own
 * symbol table, and QualifiedName shortens these for messages.
 */
#include "engine/core/Calls.h"

#include "engine/core/Guard.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <fcntl.h>
#include <link.h>
#include <mutex>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>

namespace Engine
{

namespace
{

/// Fills in the running calls from this one on, and tells how many there are.
template <size_t N> size_t CallsFrom(const void* place, std::array<void*, N>& calls)
{
    // backtrace lists the innermost call first, so what stands before `place` is this machinery
    // itself. From CallsFrom, Remember, __cxa_throw, Fill, main with the place in Fill, it moves
    // Fill and main to the front and returns 2. A place that is not among the N calls gives 0.
    const auto end = calls.begin() + backtrace(calls.data(), int(N));
    return size_t(std::copy(std::find(calls.begin(), end, place), end, calls.begin()) - calls.begin());
}

struct Throw
{
    // Only compared, not followed: the object may be long gone while its entry is still here.
    const void* failure = nullptr;
    std::array<void*, 24> calls{};
    size_t count = 0;
};

// Many are caught at once; the few that are reported are told soon after.
constinit std::mutex mutex;
// Initialized before any constructor runs, since those may throw too. Its address also tells
// dladdr which loaded file is the program's own.
constinit std::array<Throw, 32> latest;
// Counts all remembered throws; the remainder by 32 is the slot, so the oldest entry is
// overwritten first.
size_t next = 0;

void Remember(const void* failure, const void* place)
{
    // The stack is walked before the lock is taken, so threads that throw at once wait only for a
    // copy.
    Throw seen{failure};
    seen.count = CallsFrom(place, seen.calls);
    std::lock_guard lock(mutex);
    latest[next++ % latest.size()] = seen;
}

std::vector<void*> CallsThatThrew(const std::exception& failure)
{
    // Gives the start of the whole object, which is what __cxa_throw was handed; the
    // std::exception part may lie further in when a type has several bases.
    const void* object = dynamic_cast<const void*>(&failure);
    std::lock_guard lock(mutex);
    for (size_t i = 0; i < latest.size(); ++i)
    {
        // Goes from the newest back, because a freed address can be used again by a later
        // exception. With next at 33 the first slot looked at is (33 + 31) % 32 = 0, where the
        // 33rd throw went.
        const Throw& seen = latest[(next + latest.size() - 1 - i) % latest.size()];
        if (seen.failure == object) return {seen.calls.begin(), seen.calls.begin() + seen.count};
    }
    return {};
}

std::string Demangled(const char* name)
{
    int status = 0;
    // The text comes from malloc, hence the free. It is null for a name that cannot be demangled,
    // which is then kept as it is.
    char* text = abi::__cxa_demangle(name, nullptr, nullptr, &status);
    const std::string result = text ? text : name;
    std::free(text);
    return result;
}

/// "Board::Fill" out of "Task<T> (anonymous namespace)::Board::Fill(int)::(anonymous class)::operator()(int) const [T = int]".
std::string_view QualifiedName(std::string_view name)
{
    if (name.ends_with(']')) name = name.substr(0, name.rfind(" ["));
    // Each turn takes off one parameter list, and goes round again if that belonged to a lambda.
    // The example above loses "(int) const" and "::operator()", then "::(anonymous class)", and
    // last the "(int)" of Fill.
    while (true)
    {
        // Cuts only when the lambda is the last part: "Board::Fill(int)::$_0::operator()(int)
        // const" loses its operator() in one turn and "::$_0" in the next.
        for (const std::string_view lambda : {"::$_", "::{lambda("}) // as the linker calls them
            if (const size_t found = name.rfind(lambda); found != name.npos && name.find("::", found + 2) == name.npos)
                name = name.substr(0, found);
        const size_t close = name.rfind(')');
        if (close == name.npos || close < name.rfind("::")) break;
        // Counts brackets to find the partner of the last one, for a parameter may have its own,
        // as in "Fill(void (*)(int))".
        size_t open = close;
        for (int depth = 1; depth > 0 && open > 0;)
        {
            --open;
            depth += name[open] == ')' ? 1 : name[open] == '(' ? -1 : 0;
        }
        name = name.substr(0, open);
        if (!name.ends_with("::operator()") && !name.ends_with("::")) break;
        name = name.substr(0, name.rfind("::"));
    }
    size_t start = name.size(); // back to the blank after the result's type
    // Blanks inside brackets do not count: "(anonymous namespace)" has one, and so may template
    // arguments.
    for (int depth = 0; start > 0 && (depth > 0 || name[start - 1] != ' '); --start)
        depth += name[start - 1] == '>' || name[start - 1] == ')' ? 1 : name[start - 1] == '<' || name[start - 1] == '(' ? -1 : 0;
    // A pointer or reference result leaves its sign on the name, as in "Node *Board::Find".
    name.remove_prefix(std::min(name.find_first_not_of("*&", start), name.size()));
    constexpr std::string_view unnamed = "(anonymous namespace)::";
    if (const size_t found = name.rfind(unnamed); found != name.npos) name.remove_prefix(found + unnamed.size());
    return name;
}

/// What the program's own file tells of it: the names of its functions, which an installed one has not, and which build it is.
class ProgramFile
{
public:
    ProgramFile()
    {
        const int opened = open("/proc/self/exe", O_RDONLY | O_CLOEXEC);
        struct stat facts{};
        // The mapping outlives the closed descriptor and is kept for good, since symbols, names
        // and what NameOf returns point into it. If it fails, the build and the symbols stay
        // empty.
        void* const place =
            opened < 0 || fstat(opened, &facts) != 0 ? MAP_FAILED : mmap(nullptr, size_t(facts.st_size), PROT_READ, MAP_PRIVATE, opened, 0);
        if (opened >= 0) close(opened);
        if (place == MAP_FAILED) return;
        const char* const file = static_cast<const char*>(place);
        const auto& head = *reinterpret_cast<const ElfW(Ehdr)*>(file);
        isMovable = head.e_type == ET_DYN;
        const std::span sections(reinterpret_cast<const ElfW(Shdr)*>(file + head.e_shoff), head.e_shnum);
        for (const auto& section : sections)
        {
            if (section.sh_type == SHT_NOTE)
                if (const auto& note = *reinterpret_cast<const ElfW(Nhdr)*>(file + section.sh_offset); note.n_type == NT_GNU_BUILD_ID)
                    for (const char byte : std::string_view(file + section.sh_offset + sizeof note + note.n_namesz, 4))
                        build += fmt::format("{:02x}", uint8_t(byte));
            if (section.sh_type != SHT_SYMTAB) continue;
            symbols = {reinterpret_cast<const ElfW(Sym)*>(file + section.sh_offset), section.sh_size / sizeof(ElfW(Sym))};
            // sh_link of a symbol table is the number of the section that holds its names.
            names = file + sections[section.sh_link].sh_offset;
        }
    }

    /// Null when it is not known. It looks at 700,000 symbols, too many for the sanitizers to look at each.
    [[clang::no_sanitize("address", "undefined")]] const char* NameOf(const void* call, const void* start) const
    {
        // A movable program's symbols count from where it was loaded. Loaded at 0x5000, a call at
        // 0x5120 becomes 0x120 and lies in a function at 0x100 with size 0x40.
        const uintptr_t place = uintptr_t(call) - (isMovable ? uintptr_t(start) : 0);
        const auto* const end = symbols.data() + symbols.size();
        for (const auto* symbol = symbols.data(); symbol != end; ++symbol)
            if (place - symbol->st_value < symbol->st_size && (symbol->st_info & 0xF) == STT_FUNC) return names + symbol->st_name;
        return nullptr;
    }

    std::string build; // the beginning of its id

private:
    std::span<const ElfW(Sym)> symbols;
    const char* names = nullptr;
    bool isMovable = false;
};

/// "Board::Fill(int)", or for an installed program, which holds no names, "marzipan-meadow-5d0c1e72+0x1a2b3c". The README tells how that
/// build's names are found.
std::string NameOfCall(void* returnsTo)
{
    const void* const call = static_cast<const char*>(returnsTo) - 1; // what throws may be the last of its function
    // Finding a name takes milliseconds, for it goes through all of the program's.
    static std::mutex namesMutex;
    [[clang::no_destroy]] static std::unordered_map<void*, std::string> names;
    [[clang::no_destroy]] static const ProgramFile own;
    const std::lock_guard lock(namesMutex);
    // An empty entry has not been looked up yet; a filled one is returned without a search.
    std::string& name = names[returnsTo];
    if (!name.empty()) return name;
    Dl_info place{}, self{};
    dladdr(&latest, &self);
    const bool isKnown = dladdr(call, &place) != 0, isOwn = isKnown && place.dli_fbase == self.dli_fbase;
    // dladdr knows only exported symbols, which is enough for libraries, but most of the program's
    // own functions are found only in its file.
    const char* const found = isOwn ? own.NameOf(call, place.dli_fbase) : place.dli_sname;
    if (found) return name = Demangled(found);
    const std::string file = std::filesystem::path(isKnown ? place.dli_fname : "?").filename().string();
    // The distance from the load address is the same in each run, wherever the system puts the
    // file.
    return name = fmt::format("{}{}+{:#x}", file, isOwn ? "-" + own.build : "", uintptr_t(call) - uintptr_t(place.dli_fbase));
}

/// The program's own function that threw; empty when no failure is known. Without names, those that called it too: it may be a helper.
std::string ThrownIn(const std::exception_ptr& failure)
{
    constexpr int enough = 4;
    Dl_info self{};
    dladdr(&latest, &self);
    std::string nameless;
    int count = 0;
    try
    {
        // Throwing it again is the way to reach the object behind the pointer, whose address is
        // looked up in the ring. The pointer must not be null.
        std::rethrow_exception(failure);
    }
    catch (const std::exception& known)
    {
        for (void* call : CallsThatThrew(known))
        {
            Dl_info place{};
            if (!dladdr(call, &place) || place.dli_fbase != self.dli_fbase) continue; // a library
            const std::string name = NameOfCall(call);
            // NameOfCall writes this mark when it found no name. Up to four such calls are joined,
            // innermost first, and returned only if no named function turns up.
            if (name.find("+0x") != name.npos)
            {
                nameless += (count ? " < " : "") + name;
                if (++count == enough) break;
                continue;
            }
            const std::string_view function = QualifiedName(name);
            const auto isFrom = [&](const char* helper) { return function.starts_with(helper); };
            constexpr const char* helpers[] = {"_", "std::", "boost::", "Engine::Ptr<", "Engine::Ref<", "Engine::Weak<"};
            // A throw within "Engine::Ptr<Board>" is laid to the nearest caller that is no helper.
            // The result is copied, for `function` only views the local `name`.
            if (std::ranges::none_of(helpers, isFrom)) return std::string(function);
        }
    }
    catch (...)
    {}
    return nameless;
}

}

std::string CallStack(int skipped, int most)
{
    std::array<void*, 64> calls;
    // The return address lies in the caller, which therefore is call 0. Skipping 10 of 6 calls is
    // cut to 6 and leaves an empty text.
    const size_t count = CallsFrom(__builtin_return_address(0), calls), first = std::min(size_t(skipped), count);
    return CallStack(std::span<void* const>(calls).subspan(first, std::min(size_t(most), count - first)));
}

std::string CallStack(std::span<void* const> frames)
{
    std::string text;
    for (void* frame : frames) text.append(NameOfCall(frame)).push_back('\n');
    return text;
}

std::string CallStack(const std::exception& failure) { return CallStack(CallsThatThrew(failure)); }

std::string Describe(const std::exception_ptr& failure)
{
    try
    {
        std::rethrow_exception(failure);
    }
    catch (const std::exception& known)
    {
        return fmt::format("{}: {}", FullName(typeid(known)), known.what());
    }
    catch (const Cancelled&)
    {
        return "cancelled";
    }
    catch (...)
    {
        return "an unknown failure";
    }
}

std::string Describe(const std::exception_ptr& failure, const std::source_location& where)
{
    // The function's name is empty for a location outside of any function, such as a global's
    // initializer.
    const std::string_view function = QualifiedName(where.function_name()), place = function.empty() ? "start-up" : function;
    const std::string thrower = ThrownIn(failure);
    std::string text = fmt::format("{} in {}", Describe(failure), thrower.empty() ? place : thrower);
    // Gives, for example, "std::runtime_error: full in Board::Fill, called by Game::Start
    // (game/Game.cpp:40)"; when both are the same function it is named once.
    if (!thrower.empty() && thrower != place) text += fmt::format(", called by {}", place);
    return text + fmt::format(" ({}:{})", SourceFile(where), where.line());
}

std::string FullName(const std::type_info& type) { return Demangled(type.name()); }

std::string ShortName(const std::type_info& type)
{
    const std::string name = FullName(type);
    return name.substr(name.rfind(':') + 1); // from the start when there is none
}

std::string_view SourceFile(const std::source_location& where)
{
    // Takes this file's known tail off its path: "/work/engine/core/Calls.cpp" leaves "/work/".
    // The text must change with the file's place in the tree. Paths outside the root are returned
    // whole.
    constexpr std::string_view here = __FILE__, root = here.substr(0, here.size() - std::string_view("engine/core/Calls.cpp").size());
    const std::string_view file = where.file_name();
    return file.starts_with(root) ? file.substr(root.size()) : file;
}

std::string_view PlainName(const std::source_location& where)
{
    const std::string_view name = QualifiedName(where.function_name());
    const size_t colons = name.rfind("::");
    return colons == name.npos ? name : name.substr(colons + 2);
}

}

#if __has_feature(address_sanitizer)
extern "C" void __asan_handle_no_return();
#endif

/// Stands before the language's own, so that a failure that is reported far from its place can be traced back to it.
extern "C" void __cxa_throw(void* failure, std::type_info* type, void (*destroy)(void*))
{
    using Function = void (*)(void*, std::type_info*, void (*)(void*));
    // RTLD_NEXT skips this definition and finds the runtime's, which does the actual throwing.
    static const auto original = Function(dlsym(RTLD_NEXT, "__cxa_throw"));
    // Cancelled is left out so that it takes no slot from a failure. The return address must be
    // read here, where it still points into the function that threw.
    if (*type != typeid(Engine::Cancelled)) Engine::Remember(failure, __builtin_return_address(0));
#if __has_feature(address_sanitizer)
    // Tells the sanitizer that frames are about to be left without returning, so that it clears
    // its marks on the stack.
    __asan_handle_no_return();
#endif
    original(failure, type, destroy);
    __builtin_unreachable();
}
