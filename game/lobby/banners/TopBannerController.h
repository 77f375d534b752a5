#pragma once

#include "engine/core/Describe.h"
#include "game/lobby/LobbyParts.h"

/// What a running event shows at the top of the home tab, in a room of 440 by 130.
class TopBannerBase : public Component
{
    DESCRIBE(TopBannerBase, Component, Priority)

public:
    virtual void Initialize() = 0; // shows or hides its node
    virtual Task<> InitializeAsync() = 0; // while it is shown: what takes time

    bool IsActivated() const { return GetNode().IsActiveSelf(); }
    bool IsForceDisabled() const { return isForceDisabled; }
    void SetForceDisabled(bool value);

    int Priority = 0; // the smallest has the strip

private:
    bool isForceDisabled = false;
};

/// The strip of the home tab. It shows one banner, or is hidden itself.
class TopBannerController : public Component
{
    DESCRIBE(TopBannerController, Component)

public:
    static constexpr size_t MaxBannerCount = 1;

    ///     static const ListEntry hasBanner(TopBannerController::Banners, 10, [] { return "ZurIvoreBanner"; });
    static inline LobbyParts Banners;

    void Initialize();
    Task<> InitializeAsync();
    std::vector<TopBannerBase*> GetActivatedBanners() const;
    void SetActive(bool active) { GetNode().SetActive(active); }
    template <class T> Ptr<T> GetBanner() const { return GetNode().GetBelow<T>(true); } // shown or not

protected:
    void OnCreated() override;

private:
    void ActiveBannerByPriority();
    void SetObjectByActivatedBannerCount() { SetActive(!GetActivatedBanners().empty()); }

    std::vector<Weak<TopBannerBase>> banners;
};
