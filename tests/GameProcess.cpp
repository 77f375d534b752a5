/*
 * Forks the test and lets the copy run a script, while the two exchange notes over a socket pair.
 * The test blocks in Listen until the script yields, ends, breaks off or dies; the script blocks
 * in Yield until it is told to go on. Failures cross as notes and are reported again on the test's
 * side. Each note carries the sender's time, by which the receiver's calendar catches up.
 */
#include "tests/GameProcess.h"

#include "engine/core/Calendar.h"

#include <csignal>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>

using namespace Engine;

namespace
{

struct Note
{
    enum class Kind : int64_t { Failed, Doomed, Yielded, Ended, BrokeOff, GoOn };
    struct Head
    {
        // Sent as raw bytes, which both ends read alike because they are copies of one process.
        // The size counts the bytes of text that follow.
        Kind kind;
        int64_t time, size;
    };

    Kind kind;
    std::string text;
};

// Set only in the child, so that -1 marks the test itself.
int lineToTest = -1;

void SendNote(int line, Note::Kind kind, std::string_view text = "")
{
    const Note::Head head{kind, Calendar::TrueUtcNow().Ticks(), int64_t(text.size())};
    const std::string bytes = std::string(reinterpret_cast<const char*>(&head), sizeof head).append(text);
    send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

bool ReceiveAll(int line, void* bytes, size_t count)
{
    return count == 0 || TEMP_FAILURE_RETRY(recv(line, bytes, count, MSG_WAITALL)) == ssize_t(count);
}

/// Nothing when the other side is gone. The calendar catches up with the sender's.
std::optional<Note> ReceiveNote(int line)
{
    Note::Head head{};
    if (!ReceiveAll(line, &head, sizeof head)) return std::nullopt;
    Note note{head.kind, std::string(size_t(head.size), 0)};
    if (!ReceiveAll(line, note.text.data(), note.text.size())) return std::nullopt;
    // Only forwards: a sender 5 ticks ahead moves this calendar by 5, one that is behind by 0.
    Calendar::Pass(TimeSpan(std::max<int64_t>(head.time - Calendar::TrueUtcNow().Ticks(), 0)));
    return note;
}

class FailureSender final : public testing::EmptyTestEventListener
{
    void OnTestPartResult(const testing::TestPartResult& result) override
    {
        if (!result.failed()) return;
        const std::string place = result.file_name() ? fmt::format("{}:{}: ", result.file_name(), result.line_number()) : "";
        SendNote(lineToTest, Note::Kind::Failed, fmt::format("{}in frame {}: {}", place, Frame.Count, result.message()));
    }
};

/// What was wrong has been said.
[[noreturn]] void EndTheTest() { throw testing::AssertionException({testing::TestPartResult::kFatalFailure, nullptr, -1, ""}); }

}

GameProcess::GameProcess(const std::function<std::string()>& script)
{
    if (IsInside()) throw std::logic_error("a game is started by the test, not by a script");
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) throw std::system_error(errno, std::generic_category());
    // Output still in the buffers would be copied by the fork and written twice.
    std::fflush(nullptr);
    child = _Fork(); // fork() would have the sanitizer close all its locks first. Nothing else runs in the test that could hold one
    if (child < 0) throw std::system_error(errno, std::generic_category());
    // Each side keeps one end. If the test held the child's end open too, a dead child would not
    // show as the end of the stream, and Listen would wait forever.
    close(ends[child == 0 ? 0 : 1]);
    if (child == 0)
    {
        lineToTest = ends[1];
        Run(script);
    }
    line = ends[0];
    Listen();
}

GameProcess::~GameProcess()
{
    if (HasEnded()) return;
    kill(child, SIGKILL);
    End();
}

void GameProcess::Run(const std::function<std::string()>& script)
{
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    testing::TestEventListeners& listeners = testing::UnitTest::GetInstance()->listeners();
    delete listeners.Release(listeners.default_result_printer());
    listeners.Append(new FailureSender);
    Note end{Note::Kind::BrokeOff};
    try
    {
        end.text = script();
        if (!testing::Test::HasFatalFailure()) end.kind = Note::Kind::Ended;
    }
    catch (...)
    {
        ADD_FAILURE_AT(nullptr, -1) << Describe(std::current_exception());
    }
    std::fflush(nullptr);
    SendNote(lineToTest, end.kind, end.text);
    // Skips the exit handlers and static destructors that were copied from the test, hence the
    // flush above.
    _exit(0);
}

void GameProcess::GoOn()
{
    if (HasEnded()) throw std::logic_error("the script has ended");
    SendNote(line, Note::Kind::GoOn);
    Listen();
}

void GameProcess::Listen()
{
    std::optional<Note> note;
    while ((note = ReceiveNote(line)) && (note->kind == Note::Kind::Failed || note->kind == Note::Kind::Doomed))
        if (note->kind == Note::Kind::Doomed) isDoomed = true;
        else ADD_FAILURE_AT("the game", -1) << note->text;
    if (note && note->kind == Note::Kind::Yielded) return;
    const int status = End();
    // A script that sent its last note before the timer struck has ended in the ordinary way, and
    // a SIGKILL without a Doomed note counts as a crash.
    wasKilled = !note && isDoomed && WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL;
    if (wasKilled) return;
    if (!note) ADD_FAILURE_AT("the game", -1) << "it crashed, with status " << status;
    if (!note || note->kind == Note::Kind::BrokeOff) EndTheTest();
    answer = std::move(note->text);
}

int GameProcess::End()
{
    int status = 0;
    // The zero makes HasEnded true and keeps the destructor from killing a process number that is
    // no longer the child's.
    waitpid(std::exchange(child, 0), &status, 0);
    close(line);
    return status;
}

bool GameProcess::IsInside() { return lineToTest >= 0; }

void GameProcess::Yield()
{
    SendNote(lineToTest, Note::Kind::Yielded);
    if (!ReceiveNote(lineToTest)) _exit(1);
}

void GameProcess::KillIn(std::chrono::nanoseconds time)
{
    SendNote(lineToTest, Note::Kind::Doomed);
    sigevent event{};
    event.sigev_notify = SIGEV_SIGNAL;
    event.sigev_signo = SIGKILL;
    // At least one nanosecond, because a time of zero would disarm the timer. 1'500'000'000
    // becomes 1 second and 500'000'000 nanoseconds.
    const std::ldiv_t parts = std::ldiv(std::max<long>(time.count(), 1), 1'000'000'000);
    const itimerspec once{.it_value = {parts.quot, parts.rem}};
    timer_t timer{};
    if (timer_create(CLOCK_MONOTONIC, &event, &timer) != 0 || timer_settime(timer, 0, &once, nullptr) != 0)
        throw std::system_error(errno, std::generic_category());
}
