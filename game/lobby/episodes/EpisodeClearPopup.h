#pragma once

#include "engine/drawing/Image.h"
#include "game/rewards/RewardChests.h"
#include "game/ui/Popup.h"

struct ClearedEpisode
{
    Weak<EpisodeChest> chestPrefab; // the lobby's; a copy of it jumps into the popup, and it is left hidden
    int levelIndex = 0;
};

/// Opens the chest of an episode. Its rewards are the player's from the moment it opens, once; flying them home is the caller's.
class EpisodeClearPopup : public Popup<ClearedEpisode>
{
    DESCRIBE(EpisodeClearPopup, BasePopupHandler, curtain, titleImage, claimButton, chestRoot, OnClickClaim)

public:
    void OnWillEnter() override;
    void OnClickClaim() { AnimateClaim().Start(); }
    bool UseBlocker() const override { return false; }
    bool CanEscape() const override;
    void HandleEscapeKey() override;
    std::vector<Sample> Samples() const override;

private:
    Task<> OpenChest(RewardInfos rewardInfos);
    Task<> BringChest(RewardInfos rewardInfos);
    Task<> AnimateClaim();

    Weak<Image> curtain;
    Weak<Node> titleImage, claimButton, chestRoot;
    Weak<EpisodeChest> chest;
};
