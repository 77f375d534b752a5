#pragma once

#include "engine/core/DateTime.h"

#include <atomic>
#include <filesystem>

/// What every test stands on, without asking: a process of its own, an empty data folder (Folders::Data()) and sandbox, a seed, and a
/// calendar that begins at StartTime() and moves only with the frames and with what the test does to it. A failure that a seam
/// swallows fails the test, unless an ExpectedFailure waits for it.
struct Ground
{
    static constexpr uint64_t Seed = 1;
    static Engine::DateTime StartTime() { return {2026, 3, 4, 12, 0, 0, Engine::DateTime::Kind::Utc}; } // a Wednesday

    /// For the test's own files. It goes with the test.
    static std::filesystem::path Folder();

    /// The data folders of all phones and the sandbox's, below Folder().
    static std::filesystem::path World() { return Folder() / "world"; }

    static void Install(std::vector<std::string> arguments);
};

/// While it lives, failures whose report holds this text may be swallowed; and at least one must be.
///     const ExpectedFailure expected("no such level");
///     const ExpectedFailure expected[]{"JsonError", "is empty"};
class ExpectedFailure
{
public:
    ExpectedFailure(const char* text, std::source_location where = std::source_location::current());
    ExpectedFailure(const ExpectedFailure&) = delete;
    ExpectedFailure& operator=(const ExpectedFailure&) = delete;
    ~ExpectedFailure();

    int Count() const { return *count; }

    /// Whether somebody expects it.
    static bool Take(std::string_view report);

private:
    std::string text;
    std::source_location where;
    std::atomic<int>* count; // shared with the games that the test starts
};
