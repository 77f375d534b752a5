/*
 * Opens popups through PopupUtility, lets their animations run by stepping the program, and
 * touches the screen to see which layer gets the touch. The fixture supplies the two things the
 * popups are given here, a camera and a popup controller. The first test follows the stack of
 * popups and its sorting orders, the second the taps that come right after a popup has closed.
 */
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Window.h"
#include "engine/interface/Button.h"
#include "engine/store/Folders.h"
#include "game/ui/AlarmPopup.h"
#include "game/ui/ComingSoonPopup.h"
#include "game/ui/UIBlocker.h"
#include "tests/Finger.h"

using namespace Engine;

namespace
{

class PopupBaseTest : public testing::Test
{
protected:
    PopupBaseTest()
    {
        camera->Add<Camera>().SetBackground({0.8f, 0.9f, 0.8f});
        Q7NModule::Thimbrel::PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
    }
    ~PopupBaseTest() override
    {
        // The popups are closed and given three frames before the camera goes, so the next test
        // starts with an empty stack.
        PopupUtility::CloseAll();
        Program::Steps(3);
        camera->DestroyNow();
    }
    // Waits a second after the touch. The double tap test calls Finger::Tap directly where the
    // next tap has to follow without this pause.
    static void Tap(Vector2 screen)
    {
        Finger::Tap(screen);
        Program::Steps(60);
    }
    Ref<Node> camera = Node::Create("camera");
};

TEST_F(PopupBaseTest, StacksOverADarkSheetAndClosesByTouchesOutside)
{
    PopupUtility::Show<AlarmPopup>(Alarm{"The sweets have stuck together. Please try again."});
    Program::Steps(60);
    auto* popup = dynamic_cast<AlarmPopup*>(PopupUtility::CurrentPopup().Get());
    ASSERT_TRUE(popup);
    // The first popup lies at -5000 and the next one 1000 higher. With the stack empty the order
    // is back at -5000.
    EXPECT_EQ(popup->GetNode().Get<Canvas>()->SortingOrder(), -5000);
    EXPECT_TRUE(UIBlocker::HasBlocker(popup->Id()));
    EXPECT_TRUE(BasePopupHandler::DidShowToday("AlarmPopup") && BasePopupHandler::HaveEverSeen("AlarmPopup"));
    EXPECT_FALSE(BasePopupHandler::DidShowToday("ComingSoonPopup"));
    if (Window::Open({.title = "Popup", .isOffscreen = true}))
    {
        Window::Draw();
        Window::Save("build/pictures/AlarmPopup.png");
    }

    PopupUtility::Show<ComingSoonPopup>();
    Program::Steps(60);
    EXPECT_EQ(PopupUtility::CurrentPopup()->GetNode().Get<Canvas>()->SortingOrder(), -4000);
    EXPECT_FALSE(popup->CanEscape());
    Tap({10, 10}); // this one stays
    EXPECT_EQ(PopupUtility::CurrentPopupCount(), 2);
    PopupUtility::Close();
    PopupUtility::Close(); // arrives while the first one closes, and is not lost
    Program::Steps(90);
    EXPECT_TRUE(PopupUtility::IsNoPopup());
    EXPECT_EQ(PopupUtility::CurrentSortingOrder(), -5000);

    PopupUtility::Show<AlarmPopup>(Alarm{"Again"});
    Program::Steps(60);
    // Unlike the popup before it, this kind does close when touched outside.
    Tap({10, 10});
    EXPECT_TRUE(PopupUtility::IsNoPopup());
}

TEST_F(PopupBaseTest, TheSecondTapOfADoubleTapMissesWhatLiesBelowThePopup)
{
    int clicks = 0;
    const Ref<Node> below = Node::Create("below");
    below->SetSize({720, 1280});
    below->Add<Canvas>();
    below->Add<Image>();
    below->Add<Button>().Clicked.Add([&] { ++clicks; });
    PopupUtility::Show<AlarmPopup>(Alarm{"The sweets have stuck together. Please try again."});
    Program::Steps(60);
    const int popup = PopupUtility::CurrentPopup()->Id();
    const Node& ok = *PopupUtility::CurrentPopup()->GetNode().Find("Panel/Ok");
    const Vector2 place = camera->Get<Camera>()->WorldToScreen(ok.Position()), elsewhere = place + Vector2(0, 200);
    Finger::Tap(place);
    // Goes on one frame at a time, so that the second tap falls right after the blocker has gone.
    // The limit of 20 makes a blocker that stays fail the test instead of hanging it.
    for (int i = 0; i < 20 && UIBlocker::HasBlocker(popup); ++i) Program::Step();
    ASSERT_FALSE(UIBlocker::HasBlocker(popup));
    // The button below covers this place and nothing blocks it any more, but the tap is still
    // taken as the second half of the one that closed the popup.
    Finger::Tap(place);
    EXPECT_EQ(clicks, 0);
    Finger::Tap(elsewhere); // which he means
    EXPECT_EQ(clicks, 1);
    Tap(place);
    EXPECT_EQ(clicks, 2);

    // This tap is the third click. The popup that follows is closed by code and not by a tap, so
    // the next tap in the same place must get through as the fourth.
    Finger::Tap(place);
    PopupUtility::ShowWithoutAnimationAsync<AlarmPopup>(Alarm{"It comes and goes by itself."}).Start();
    Program::Step();
    PopupUtility::CloseAll();
    Finger::Tap(place); // the same thing again
    EXPECT_EQ(clicks, 4);
    below->DestroyNow();
}

}
