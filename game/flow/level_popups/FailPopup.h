#pragma once

#include "game/flow/level_popups/HangingBadge.h"
#include "game/levels/GameEndResult.h"
#include "game/levels/LevelKind.h"
#include "game/ui/Popup.h"

class MissionsHolder;
class TitleHolder;

/// Shows what a lost level still lacked. True when the player wants to try again.
class FailPopup : public Popup<Ref<Custom::PlayPageParam>, bool>
{
    DESCRIBE(FailPopup, BasePopupHandler, titleHolder, missionsHolder, wordsText, OnClickPlay, OnClickQuit)

public:
    /// Shows it, and the popup that comes before such a level if the player tries again.
    static Task<Custom::WayOn> ShowFailPopup(Custom::GameEndResult gameEndResult, Cancellation::Token whileInLevel);

    void OnWillEnter() override;
    void OnDidLeave() override;
    bool CanEscape() const override { return false; }
    std::vector<Sample> Samples() const override;

    void OnClickPlay() { Close(true); }
    void OnClickQuit();

private:
    void UpdatePopup(int currentLevelIndex);
    void Try(std::string_view place, const std::function<void()>& step) const;

    Weak<TitleHolder> titleHolder;
    Weak<MissionsHolder> missionsHolder;
    Weak<Text> wordsText;
    PopupBadge badge;
};
