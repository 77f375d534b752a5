/*
 * Fills the strip of the home tab. The banners are made once; Initialize lets each show or hide
 * itself, then disables those beyond MaxBannerCount and hides an empty strip. InitializeAsync
 * belongs after it, as it serves only banners that are still shown.
 */
#include "game/lobby/banners/TopBannerController.h"

REGISTER(TopBannerBase)
REGISTER(TopBannerController)

void TopBannerBase::SetForceDisabled(bool value)
{
    isForceDisabled = value;
    // Only disabling touches the node; showing it is left to the banner's Initialize.
    if (value) GetNode().SetActive(false);
}

void TopBannerController::OnCreated()
{
    for (const std::string& name : Banners.Answers())
        if (const Ptr<TopBannerBase> banner = MakeLobbyPart<TopBannerBase>(name, GetNode())) banners.emplace_back(banner);
}

void TopBannerController::Initialize()
{
    for (const Weak<TopBannerBase>& banner : banners) Guard([&] { banner->Initialize(); });
    ActiveBannerByPriority();
    SetObjectByActivatedBannerCount();
}

Task<> TopBannerController::InitializeAsync()
{
    for (const Weak<TopBannerBase>& banner : banners)
        if (banner && banner->IsActivated()) co_await banner->InitializeAsync();
}

std::vector<TopBannerBase*> TopBannerController::GetActivatedBanners() const
{
    std::vector<TopBannerBase*> activated;
    for (const Weak<TopBannerBase>& banner : banners)
        if (banner && banner->IsActivated()) activated.push_back(banner.IfAlive());
    return activated;
}

void TopBannerController::ActiveBannerByPriority()
{
    std::vector<TopBannerBase*> activated = GetActivatedBanners();
    if (activated.size() <= MaxBannerCount) return;
    // Equal priorities keep the order of Banners: of 20, 10 and 10, the first 10 stays and the
    // others are disabled.
    std::ranges::stable_sort(activated, {}, &TopBannerBase::Priority);
    for (size_t i = 0; i < activated.size(); ++i) activated[i]->SetForceDisabled(i >= MaxBannerCount);
}
