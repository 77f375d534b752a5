#pragma once

#include "game/flow/level_popups/HangingBadge.h"
#include "game/flow/level_popups/PlayButtonsHolder.h"
#include "game/levels/PlayPageParam.h"
#include "game/ui/Popup.h"

class BannerStrip;
class BoosterHolder;
class CharacterBoosterSelector;
class LevelGoals;
class TitleHolder;
class ToastMessageAnim;

/// What comes before a level, whose number it takes: the choice of a companion and of boosters, and the buttons that start it. The
/// templates build on ReadyFrame.
class ReadyPopupBase : public Popup<int, PlayButtonResult>, public Q7NModule::Thimbrel::IAsyncInitializeOnEnter
{
    DESCRIBE(ReadyPopupBase, BasePopupHandler, popupBgRect, boosterHolder, playButtonsHolder, titleHolder, characterBoosterSelector,
             toastMessageRoot, bundleBanners, goals, goalsAlone)

public:
    Task<> OnWillEnterAsync() override;
    void OnDidEnter() override;
    void OnWillLeave() override;
    void OnDidLeave() override;

    // Until it is filled, nothing is to be seen or heard of it.
    bool UseBlocker() const override { return isFilled; }
    bool UseCommonSound() const override { return isFilled; }

    bool HandleClickOutside() const override; // only in the lobby
    bool CanEscape() const override { return BasePopupHandler::CanEscape() && !IsShowingAnyTutorial(); }
    void OnClickClose() override;

    virtual Custom::LevelPlayMode Kind() const { return Custom::LevelPlayMode::Normal; } // of the level that it is for

protected:
    int LevelIndex() const { return Param(); }
    virtual std::string TitleText() const;
    virtual bool DrawsEyeToBoosters() const; // who has lost the level may want them
    virtual Task<> UpdatePopup(); // while it is hidden
    virtual void OnSelectCharacter();
    void SetBoosterInitialize();
    void OnClickPlayWithInvalidCharacter();

    // A lesson takes the place of the offers, and keeps the popup open.
    virtual bool CanShowTutorial() { return false; }
    virtual void SetTutorialCanvas() {}
    virtual Task<> ShowTutorial() { return Task<>::Done(); }
    virtual bool IsShowingAnyTutorial() const { return false; }

    void OnEnabled() override;
    void OnDisabled() override;

    Weak<PlayButtonsHolder> playButtonsHolder;
    Weak<CharacterBoosterSelector> characterBoosterSelector;

private:
    void ShowGoals();
    void SetPlayButton();
    Task<> ShowBundleAsync();
    Task<> AppearBannersIfCan();

    Weak<Node> popupBgRect, toastMessageRoot;
    Weak<BoosterHolder> boosterHolder;
    Weak<LevelGoals> goals, goalsAlone; // above the boosters, or in their place
    Weak<TitleHolder> titleHolder;
    Weak<BannerStrip> bundleBanners;

    Weak<ToastMessageAnim> toastMessage;
    PopupBadge badge;
    bool isFilled = false;
};
