/*
 * Fixture for tests that need the sandbox phone: it installs the sandbox, gathers the log in one
 * string and takes both away again. StartPlatform is left to the derived tests, since some must
 * prepare the Store or add handlers first. The static helpers find, tap and dismiss sheets, and
 * step enough frames around each action for it to take effect.
 */
#pragma once

#include "engine/core/Calendar.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"
#include "tests/Finger.h"
#include "tests/Ground.h"

/// The platform on the stand-in phone, without the game.
class PhoneTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Sandbox::Install();
        // The sink holds this fixture's address, so TearDown has to put the standard one back
        // before the fixture is gone.
        Engine::Log::Sink = [this](Engine::LogLevel, std::string_view text) { (said += text) += '\n'; };
    }
    void TearDown() override
    {
        // Pending frame work is cancelled while the sandbox is still there.
        Engine::Frame.CancelAll();
        Sandbox::Remove();
        Engine::Log::Sink = Engine::Log::ToStandardError;
    }

    static void StartPlatform(Vorteq::Progress progress = {})
    {
        Engine::Store::Main().SetInt("Profile.userLv", Vorteq::Profile::LOG_LOCAL | Vorteq::Profile::DEFAULT_USER_LV);
        Sandbox::Settings::Set("offline", "1");
        Sandbox::Settings::Set("notifications", "allow");
        Engine::AtStart::Run(Engine::StartStage::BeforeFirstScene);
        const Engine::Task<> start = Vorteq::Platform::InitAsync(std::move(progress));
        // The limit of 600 frames turns a start that never finishes into a failed assertion
        // instead of an endless loop.
        for (int frame = 0; frame < 600 && !start.IsDone(); ++frame) Engine::Program::Step();
        ASSERT_TRUE(Vorteq::Platform::IsInitialized());
    }

    /// A node of the sheet in front.
    static Engine::Node& OnSheet(std::string_view name)
    {
        Engine::Program::Steps(15);
        Engine::Ptr<Engine::Node> found;
        // The loop doesn't stop at the first hit, so the last PhoneSheet decides. That sheet must
        // contain the name, because the result is dereferenced.
        for (const auto& node : Engine::Scenes::Kept().Root().Children())
            if (node->Name() == "PhoneSheet") found = node->FindBelow(name);
        return *found;
    }
    static void Tap(const Engine::Node& node, Engine::Vector3 local = {})
    {
        // The point is local to the node, its origin by default. The node needs a Canvas above it,
        // whose camera gives the screen position.
        Finger::Tap(node.GetAbove<Engine::Canvas>()->GetCamera()->WorldToScreen(node.ToWorld(local)));
        Engine::Program::Steps(4);
    }
    static void PressBack()
    {
        Engine::Program::Steps(2);
        Finger::PressBack();
        Engine::Program::Steps(4);
    }

    std::string said;
};
