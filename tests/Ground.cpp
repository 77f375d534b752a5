/*
 * Two GoogleTest listeners prepare the ground for tests. One spawns this program again for each
 * run when more than one is asked for, and exits with their joint result. The other resets
 * folders, environment, seed and calendar before a test and hooks Reports::Failed, so that a
 * swallowed failure goes through ExpectedFailure::Take and fails the test if no living object
 * holds a text from it. Install has to come before RUN_ALL_TESTS, or the listeners miss the start.
 */
#include "tests/Ground.h"

#include "engine/core/Calendar.h"
#include "engine/core/Random.h"
#include "engine/store/Folders.h"
#include "engine/store/TemporaryFolder.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/modes/minigame/MiniGame.h"

#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>

using namespace Engine;

namespace
{

// Not owned: the constructor adds the object's address and the destructor erases it, so an object
// must stay where it is while it lives.
std::vector<ExpectedFailure*> expectedFailures;

/// Where several tests are asked for, runs the program again for each, and ends it.
class OwnProcesses final : public testing::EmptyTestEventListener
{
public:
    explicit OwnProcesses(std::vector<std::string> arguments) : arguments(std::move(arguments)) {}

    // Three tests with two repeats make 6 runs, each in a child. The child gets one test and one
    // repeat, and as 1 * 1 <= 1 it returns here and runs the test itself, which ends the
    // recursion.
    void OnTestProgramStart(const testing::UnitTest& all) override
    {
        if (all.reportable_test_count() == 0 && !std::getenv("GTEST_TOTAL_SHARDS")) // a shard may be left without any
        {
            fmt::print(stderr, "There is no test {}\n", GTEST_FLAG_GET(filter));
            _exit(1);
        }
        const int repeats = GTEST_FLAG_GET(repeat);
        if (all.test_to_run_count() * repeats <= 1) return;
        const std::vector<std::string> chosen = Chosen(all);
        for (const char* shard : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(shard); // or most would not run when alone
        std::vector<std::string> failed;
        for (int round = 0; round < repeats; ++round)
            for (const std::string& name : chosen)
                if (!Passes(name)) failed.push_back(name);
        fmt::print("\n{} of {} tests failed\n", failed.size(), all.test_to_run_count() * repeats);
        for (const std::string& name : failed) fmt::print("    {}\n", name);
        // _exit flushes no stdio buffers, so the summary could be lost in a pipe without this.
        std::fflush(stdout);
        _exit(failed.empty() ? 0 : 1);
    }

private:
    static std::vector<std::string> Chosen(const testing::UnitTest& all)
    {
        std::vector<std::string> names;
        for (int i = 0; i < all.total_test_suite_count(); ++i)
            for (int k = 0; k < all.GetTestSuite(i)->total_test_count(); ++k)
                if (const testing::TestInfo& test = *all.GetTestSuite(i)->GetTestInfo(k); test.should_run())
                    names.push_back(fmt::format("{}.{}", test.test_suite_name(), test.name()));
        return names;
    }

    bool Passes(const std::string& name) const
    {
        fmt::print("{}\n", name);
        std::fflush(stdout);
        std::vector<std::string> words = arguments;
        // Of equal flags the last one wins, so these replace a filter or repeat count among the
        // given arguments.
        words.insert(words.end(), {"--gtest_filter=" + name, "--gtest_repeat=1", "--gtest_brief"});
        std::vector<char*> pointers;
        for (std::string& word : words) pointers.push_back(word.data());
        pointers.push_back(nullptr);
        pid_t child = 0;
        int status = 0;
        // A raw status of 0 means a normal exit with code 0; a signal or another code makes it
        // nonzero. A failed spawn counts as a failed test too.
        return posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, pointers.data(), environ) == 0 &&
               waitpid(child, &status, 0) == child && status == 0;
    }

    std::vector<std::string> arguments;
};

class FreshGround final : public testing::EmptyTestEventListener
{
    void OnTestStart(const testing::TestInfo&) override
    {
        Folders::SetData(Ground::World() / "phone");
        std::filesystem::create_directories(Ground::World() / "sandbox");
        setenv("MARZIPAN_SANDBOX", (Ground::World() / "sandbox").c_str(), 1);
        setenv("LC_ALL", "C", 1);
        unsetenv("DISPLAY"); // or sound libraries look for a desktop session, and leak
        Random::SetSeed(Ground::Seed);
        Calendar::FollowFrames(Ground::StartTime());
        TutorialManager::showing = TutorialManager::Showing::Never;
        MiniGame::areOffered = false;
        log = std::exchange(Reports::Failed, OnFailure);
    }
    // Without this, a second OnTestStart would take OnFailure for the old handler, and OnFailure
    // would call itself without end.
    void OnTestEnd(const testing::TestInfo&) override { Reports::Failed = log; }

    static void OnFailure(const std::exception_ptr& failure, const std::source_location& where)
    {
        if (const std::string report = Describe(failure, where); !ExpectedFailure::Take(report))
            ADD_FAILURE_AT(where.file_name(), int(where.line())) << "swallowed, and no ExpectedFailure (tests/Ground.h): " << report;
        log(failure, where);
    }

    static inline decltype(Reports::Failed) log = nullptr;
};

}

std::filesystem::path Ground::Folder()
{
    static const TemporaryFolder folder("marzipan-test"); // made before the store is opened, it goes after that has closed
    return folder.Path;
}

void Ground::Install(std::vector<std::string> arguments)
{
    testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
    listeners.Append(new OwnProcesses(std::move(arguments)));
    listeners.Append(new FreshGround);
}

// The count lies in a shared anonymous mapping, so a process forked from this one adds to the same
// number. In ordinary memory it would add to its own copy.
ExpectedFailure::ExpectedFailure(const char* text, std::source_location where)
    : text(text), where(where),
      count(new(mmap(nullptr, sizeof *count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) std::atomic<int>(0))
{
    expectedFailures.push_back(this);
}

ExpectedFailure::~ExpectedFailure()
{
    std::erase(expectedFailures, this);
    // The count has to be read before its page is unmapped.
    if (Count() == 0) ADD_FAILURE_AT(where.file_name(), int(where.line())) << "the expected failure did not come: " << text;
    munmap(count, sizeof *count);
}

// Does not stop at the first match: a report with both "JsonError" and "is empty" raises the
// counts of both expectations, so neither complains when it goes.
bool ExpectedFailure::Take(std::string_view report)
{
    bool isExpected = false;
    for (ExpectedFailure* expected : expectedFailures)
        if (report.find(expected->text) != report.npos)
        {
            ++*expected->count;
            isExpected = true;
        }
    return isExpected;
}
