#pragma once

#include <chrono>
#include <functional>
#include <string>

/// A script that runs in a process of its own: a copy of the test's, in which the game has not begun, so that all static state is
/// fresh. The two take turns; what fails there fails the test, and the calendar is handed back and forth.
class GameProcess
{
public:
    /// Runs the script until it yields or ends.
    explicit GameProcess(const std::function<std::string()>& script);
    GameProcess(const GameProcess&) = delete;
    GameProcess& operator=(const GameProcess&) = delete;
    ~GameProcess(); // kills it, if it has not ended

    /// Likewise from where it yielded. A script that breaks off or crashes ends the test.
    void GoOn();
    bool HasEnded() const { return child == 0; }
    bool WasKilled() const { return wasKilled; } // by KillIn
    const std::string& Answer() const { return answer; }

    // ---- in the script
    static bool IsInside();
    static void Yield();
    /// The system kills the process after so much real time, whatever it is doing then.
    static void KillIn(std::chrono::nanoseconds time);

private:
    [[noreturn]] static void Run(const std::function<std::string()>& script);
    void Listen();
    int End();

    int child = 0, line = -1;
    bool isDoomed = false, wasKilled = false;
    std::string answer;
};
