#pragma once

#include <gtest/gtest.h>

#include "engine/core/Program.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Device.h"
#include "engine/drawing/DrawList.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Window.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "engine/store/Folders.h"

namespace Engine
{

inline void PrintTo(const Color32& c, std::ostream* out) { *out << fmt::format("#{:02x}{:02x}{:02x}{:02x}", c.r, c.g, c.b, c.a); }

inline bool IsNear(Color32 a, Color32 b, int tolerance = 12)
{
    return std::abs(a.r - b.r) <= tolerance && std::abs(a.g - b.g) <= tolerance && std::abs(a.b - b.b) <= tolerance;
}

/// A camera on an empty scene. A test that asks for a picture gets a window without a display; the others need none.
class Stage : public testing::Test
{
protected:
    Stage()
    {
        Screen::SetSize({720, 1280});
        camera.SetBackground({0.82f, 0.78f, 0.93f});
    }
    ~Stage() override
    {
        world->DestroyNow();
        Window::Close();
    }

    Image& AddImage(const char* sprite, Vector2 place, Ptr<Node> parent = nullptr)
    {
        const Ref<Node> node = Node::Create(sprite, parent ? parent : Ptr<Node>(world));
        node->SetLocalPosition(place);
        Image& image = node->Add<Image>();
        if (*sprite) image.SetSprite(sprite);
        return image;
    }

    /// Draws a frame and keeps it as build/pictures/NAME.png, to be looked at.
    Picture Shoot(const std::string& name, int width = 720, int height = 1280)
    {
        if (!Window::IsOpen() && !Window::Open({.width = width, .height = height, .isOffscreen = true}))
            throw std::runtime_error("there is nothing to draw on");
        Program::Step();
        Picture picture = Window::Read();
        std::filesystem::create_directories("build/pictures");
        WriteFile(std::filesystem::path("build/pictures") / (name + ".png"), picture.ToPng());
        return picture;
    }
    /// The pixel where a point of the world is seen.
    Color32 At(const Picture& picture, Vector2 world) const
    {
        const Vector3 screen = camera.WorldToScreen(world);
        return picture.At(int(screen.x), int(screen.y));
    }

    Ref<Node> world = Node::Create("World");
    Camera& camera = Node::Create("Camera", world)->Add<Camera>();
};

}
