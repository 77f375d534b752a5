/*
 * Gives the screen tests a small world: a camera, templates held in memory, a simulated finger and
 * back key, and frames that pass when a test asks for them. ScreenTest adds the templates to
 * Resources, sets the screen to 720 by 1280, lets a frame pass and notes the number of waits and
 * tweens, with which ExpectNothingHeld compares later. Tested components report through Say, and a
 * test reads and empties the record with Told.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Window.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "tests/Finger.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"
#include "ui_framework/popups/PopupManager.h"

namespace Engine
{

/// Files that a test writes down instead of keeping them on a disk.
class WrittenFiles final : public ResourceSource
{
public:
    explicit WrittenFiles(std::map<std::string, std::string, std::less<>> files) : files(std::move(files)) {}
    bool Has(std::string_view path) const override { return files.contains(path); }
    std::optional<std::string> Read(std::string_view path) const override
    {
        const auto found = files.find(path);
        return found == files.end() ? std::nullopt : std::optional(found->second);
    }
    // Compares beginnings as plain text, so a folder given without its closing slash also matches
    // longer names that begin alike.
    std::vector<std::string> List(std::string_view folder) const override
    {
        std::vector<std::string> paths;
        for (const auto& [path, text] : files)
            if (path.starts_with(folder)) paths.push_back(path);
        return paths;
    }
    std::string Name() const override { return "written files"; }

private:
    std::map<std::string, std::string, std::less<>> files;
};

/// What tested screens say of their steps, and the step at which one is to fail.
inline std::string told, failsAt;
inline std::string Told() { return std::exchange(told, {}); }
// The step is recorded before the throw, so a failing step still shows in told.
inline void Say(const std::string& step)
{
    told += step + " ";
    if (failsAt == step) throw std::runtime_error("it was to fail at " + step);
}

/// A scene with a camera, a finger and the back key.
class ScreenTest : public testing::Test
{
protected:
    explicit ScreenTest(std::map<std::string, std::string, std::less<>> templates = {})
    {
        std::map<std::string, std::string, std::less<>> files;
        // A template named A is found as templates/A.xml.
        for (auto& [name, xml] : templates) files["templates/" + name + ".xml"] = std::move(xml);
        source = New<WrittenFiles>(std::move(files));
        Resources::Add(source, Resources::Priority::Loose);
        Screen::SetSize({720, 1280});
        camera.SetBackground({0.86f, 0.8f, 0.96f});
        Step();
        // Counted after a frame, so what the scene itself starts belongs to the baseline.
        waits = Frame.WaitCount();
        tweens = Tweens::Count();
    }
    // Destructors of derived fixtures run before this one and can still use the world.
    ~ScreenTest() override
    {
        world->DestroyNow();
        Window::Close();
        Resources::Remove(*source);
    }

    static void Step(int frames = 1) { Program::Steps(frames); }
    static void Tap(const Node& node)
    {
        Finger::Tap(Camera::Main()->WorldToScreen(node.ToWorld(node.LocalRect().Center())));
        Step();
    }
    static void Drag(Vector2 from, Vector2 by, int frames = 10) { Finger::Drag(from, from + by, frames); }
    static void PressBack()
    {
        Finger::PressBack();
        Step();
    }

    /// Draws the frame at hand and keeps it as build/pictures/NAME.png, to be looked at.
    void Shoot(const std::string& name)
    {
        // ASSERT leaves only Shoot, not the test that calls it. The window stays open for later
        // pictures until the destructor closes it.
        if (!Window::IsOpen()) ASSERT_TRUE(Window::Open({.width = 720, .height = 1280, .isOffscreen = true}));
        Window::Draw();
        std::filesystem::create_directories("build/pictures");
        WriteFile("build/pictures/" + name + ".png", Window::Read().ToPng());
    }

    /// Whatever came and went, the player can go on.
    void ExpectNothingHeld() const
    {
        EXPECT_FALSE(Q7NModule::Core::ScreenLock::IsLock());
        EXPECT_EQ(Q7NModule::Core::ScreenMultiLock::LockCount(), 0);
        EXPECT_EQ(Q7NModule::Core::EscapeButtonHandler::LockCount(), 0);
        EXPECT_EQ(Frame.WaitCount(), waits) << "an operation still waits";
        EXPECT_EQ(Tweens::Count(), tweens);
    }

    Ref<WrittenFiles> source;
    Ref<Node> world = Node::Create("World");
    // Must stay below world, as members are set up in the order of their declaration and this one
    // uses world.
    Camera& camera = Node::Create("Camera", world)->Add<Camera>();
    int waits = 0, tweens = 0;
};

}
