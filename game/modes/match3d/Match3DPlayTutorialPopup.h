#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Lift.h"
#include "game/modes/match3d/PlayView.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/ILesson.h"

namespace Custom
{

struct Match3DLesson
{
    enum class About { Taps, Goals };
    About about = About::Taps;
    Ref<Match3D::PlayController> controller;
    Weak<Match3D::PlayView> view;
};

/// Talks to the player over his very first level. It darkens all but what it is about: first three sweets, which he has to tap, and the
/// tray; then the goals and the time, until a tap closes it.
class Match3DPlayTutorialPopup final : public Popup<Match3DLesson>, public ILesson, public Q7NModule::Thimbrel::IPopupAnimation
{
    DESCRIBE(Match3DPlayTutorialPopup, BasePopupHandler, curtain, front, finger, bubble, description, tapToSkip)

public:
    static constexpr const char* Kind = "Zaf3_GummyBear_Y"; // of the three

    std::vector<Sample> Samples() const override { return {}; } // it needs a level: Match3DPlayTest
    void OnWillEnter() override;
    void OnDidEnter() override;
    void OnWillLeave() override;
    void OnDidLeave() override { LayerDown(); }
    Task<> AnimationIn() override; // the curtain
    Task<> AnimationOut() override;
    bool UseBlocker() const override { return false; } // the three have to be reached
    bool UseCommonSound() const override { return false; } // only as it comes
    void HandleEscapeKey() override { OnClickClose(); }
    void OnClickClose() override; // once he may
    bool IsOpen() const override { return IsActive(); }
    bool CanClickBooster(BoosterType) const override { return false; }

protected:
    void OnDestroyed() override;

private:
    Task<> TeachTaps(Cancellation::Token token);
    void TeachGoals();
    void SetFingerOn(Vector3 world);
    void SetBubble(const char* key, float y);
    void SetSkipAvailable(bool value);
    void LayerDown();

    Weak<Image> curtain;
    Weak<Engine::Canvas> front; // of what is seen before the lifted things
    Weak<Node> finger, bubble, tapToSkip;
    Weak<Text> description;
    std::vector<Lift> lifted;
    bool canSkip = false;
    Cancellation open;
};

}
