/*
 * Runs the window loop offscreen for counted frames and checks what comes of it: events passed on,
 * pauses told, frames drawn or left out, pixels cut by masks. Window::Run(n) plays n frames, while
 * Run() goes on until it meets a quit event, so that event must be queued beforehand. What was
 * drawn is read only after the frames have run.
 */
#include "tests/engine/drawing/Stage.h"

#include "engine/drawing/Masks.h"
#include "engine/scene/Scene.h"

#include <SDL.h>

using namespace Engine;

using WindowTest = Stage;

TEST_F(WindowTest, PlaysStepsHandsOnEventsAndQuits)
{
    ASSERT_TRUE(Window::Open({.width = 300, .height = 400, .isOffscreen = true}));
    EXPECT_EQ(Screen::Size(), Vector2(300, 400));
    const long before = Frame.Count;
    Window::Run(3);
    EXPECT_EQ(Frame.Count, before + 3);

    std::string seen;
    Window::OnEvent = [&](const SDL_Event& event) { seen += event.type == SDL_KEYDOWN ? "key " : event.type == SDL_QUIT ? "quit " : ""; };
    for (const Uint32 type : {SDL_KEYDOWN, SDL_WINDOWEVENT, SDL_APP_WILLENTERBACKGROUND, SDL_APP_DIDENTERFOREGROUND, SDL_QUIT})
    {
        SDL_Event event{};
        event.type = type;
        // Minimizing and going into the background both ask for a pause, yet the expected text
        // holds a single one before the resume, so a pause that already holds is not told again.
        if (type == SDL_WINDOWEVENT) event.window.event = SDL_WINDOWEVENT_MINIMIZED; // which phones say too
        SDL_PushEvent(&event);
    }
    Scenes::Paused.Add(*world, [&](bool isPaused) { seen += isPaused ? "pause" : "resume"; });
    Window::Run();
    // The handler refers to the local string, so it has to go before the test returns.
    Window::OnEvent = {};
    EXPECT_EQ(seen, "key pauseresumequit pause");
    EXPECT_TRUE(Program::IsQuitting());
}

TEST_F(WindowTest, FitsTheDisplay)
{
    // Nine tenths of 1080 is 972, and 972 * 720 / 1280 = 546.75 gives 547. On the larger display
    // the wanted size fits and is kept.
    EXPECT_EQ(Window::Fitted({720, 1280}, {1920, 1080}), Vector2(547, 972));
    EXPECT_EQ(Window::Fitted({720, 1280}, {3840, 2160}), Vector2(720, 1280));
}

TEST_F(WindowTest, ARestingScreenIsDrawnOnce)
{
    ASSERT_TRUE(Window::Open({.width = 90, .height = 160, .isOffscreen = true}));
    const Ref<Texture> texture = Texture::Create(2, 2);
    Image& image = AddImage("", {});
    image.SetSprite(Sprite::Create(texture));
    const std::function<void()> changes[] = {[] {},
                                             [&] { texture->SetPixel(0, 0, {255, 0, 0, 255}); },
                                             [&] { image.SetSprite("block_r"); },
                                             [&] { image.SetAlpha(0.5f); },
                                             [&] { camera.GetNode().SetPosition({1, 0}); },
                                             [&] { camera.SetBackground({1, 0, 0}); },
                                             Device::Invalidate};
    // After each entry one frame is drawn and the next is not. The first entry changes nothing and
    // stands for the freshly made scene.
    for (const auto& change : changes)
    {
        change();
        Window::Run(1);
        EXPECT_TRUE(Device::LastFrame().isDrawn) << &change - changes;
        Window::Run(1);
        EXPECT_FALSE(Device::LastFrame().isDrawn) << &change - changes;
    }
}

TEST_F(WindowTest, MasksCutOnlyWhatIsInTheirOwnScreen)
{
    const Ref<Texture> shape = Texture::Create(Picture{1, 1, {{255, 255, 255, 255}}});
    const auto add = [&](Ptr<Node> parent, float y, float maskX)
    {
        Image& band = AddImage("", {0, y}, parent);
        band.GetNode().SetSize({700, 100});
        band.SetColor({0, 1, 0});
        band.OwnMaterial().SetMask(MaskUse::Inside);
        const Ref<Node> mask = Node::Create("Mask", parent);
        mask->Add<SpriteMask>().SetSprite(Sprite::Create(shape));
        mask->SetLocalPosition({maskX, 0});
        mask->SetScale({200, 1000, 1});
    };
    const Ref<Node> popup = Node::Create("Popup", world);
    popup->Add<Canvas>();
    add(world, 200, -200);
    add(popup, -200, 200);
    const Picture picture = Shoot("TwoMasks", 90, 160);
    const Color32 green{0, 255, 0, 255};
    EXPECT_EQ(At(picture, {-200, 200}), green);
    // The popup's mask is tall enough to cross this band too, so green here would mean that a mask
    // reaches into another screen.
    EXPECT_NE(At(picture, {200, 200}), green);
    EXPECT_EQ(At(picture, {200, -200}), green);
    EXPECT_NE(At(picture, {-200, -200}), green);
}
