/*
 * Gives each test a fresh sandbox at a fixed time, noon UTC on 31 January 2024, which dates in the
 * tests build upon. The constructor installs the servers and the destructor cancels the frame's
 * work before it removes them.
 */
#pragma once

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Sandbox.h"
#include "tests/Await.h"

/// A phone and servers that know nothing yet, without the game.
class SandboxTest : public testing::Test
{
protected:
    using Command = Sandbox::Command;
    using Reply = Sandbox::Reply;
    using Servers = Sandbox::Servers;
    using Trouble = Sandbox::Trouble;

    SandboxTest()
    {
        Engine::Calendar::FollowFrames(Engine::DateTime(2024, 1, 31, 12, 0, 0, Engine::DateTime::Kind::Utc));
        Sandbox::Install();
    }
    ~SandboxTest() override
    {
        Engine::Frame.CancelAll();
        Sandbox::Remove();
    }

    static std::string Url(std::string_view path) { return fmt::format("{}{}", Servers::Origin, path); }
    // Rounds to whole steps, so a time under half a step plays nothing.
    static void Play(double seconds) { Engine::Program::Steps(int(std::lround(seconds / Engine::Program::StepLength))); }
};
