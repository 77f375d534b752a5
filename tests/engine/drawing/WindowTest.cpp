#include "tests/engine/drawing/Stage.h"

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
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    SDL_PushEvent(&event);
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
    Window::Run();
    Window::OnEvent = {};
    EXPECT_EQ(seen, "key quit ");
    EXPECT_TRUE(Program::IsQuitting());
}
