#pragma once

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/store/Folders.h"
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
        std::filesystem::remove_all(folder);
        Engine::Folders::SetData(folder);
        setenv("MARZIPAN_SANDBOX", (folder / "sandbox").c_str(), 1);
        Engine::Calendar::FollowFrames(Engine::DateTime(2024, 1, 31, 12, 0, 0, Engine::DateTime::Kind::Utc));
        Sandbox::Install();
    }
    ~SandboxTest() override
    {
        Engine::Frame.CancelAll();
        Sandbox::Remove();
        std::filesystem::remove_all(folder);
    }

    static std::string Url(std::string_view path) { return fmt::format("{}{}", Servers::Origin, path); }
    static void Play(double seconds) { Engine::Program::Steps(int(std::lround(seconds / Engine::Program::StepLength))); }

private:
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("marzipan-sandbox-{}", getpid());
};
