#pragma once

#include "game/levels/GameEndResult.h"
#include "game/ui/Popup.h"

class MissionsHolder;
class TitleHolder;

/// Shows what a lost level still lacked. True when the player wants to try again.
class FailPopup : public Popup<Engine::Ref<Custom::PlayPageParam>, bool>
{
    DESCRIBE(FailPopup, BasePopupHandler, titleHolder, missionsHolder, OnClickPlay, OnClickQuit)

public:
    /// All that follows a loss: it is reported, this popup shows, and the level is played again or left.
    static Engine::Task<> ShowFailPopup(Custom::GameEndResult gameEndResult, Engine::Cancellation::Token whileInLevel);

    void OnWillEnter() override;
    void OnDidLeave() override;
    bool CanEscape() const override { return false; }
    std::vector<Sample> Samples() const override { return {Custom::PlayPageParam::OfLevel(1)}; }

    void OnClickPlay() { Close(true); }
    void OnClickQuit();

private:
    void UpdatePopup(int currentLevelIndex);
    void Try(std::string_view place, const std::function<void()>& step) const;

    Engine::Weak<TitleHolder> titleHolder;
    Engine::Weak<MissionsHolder> missionsHolder;
};
