/*
 * Builds the row of offers below a level's popup and moves it. Redraw asks the shared Banners list
 * on behalf of its host and makes one tab for each answer, so it has to come before SlideIn and
 * BeginAutoSwipe, which work on what it made.
 */
#include "game/economy/shop/bundle_views/BannerStrip.h"

#include "engine/animation/Tween.h"
#include "engine/input/Input.h"
#include "engine/scene/Template.h"
#include "game/lobby/tabs/TabShower.h"

REGISTER(BannerStrip)

namespace
{

class BannerTab final : public Q7NModule::Tab
{
public:
    Q7NModule::TabType GetTabType() const override { return Q7NModule::TabType(GetNode().SiblingIndex(), "Banner"); }
};

}

int BannerStrip::Redraw()
{
    // The swipe goes first, because the tabs that it turns are destroyed next.
    autoSwipe.reset();
    for (const Ref<Node>& former : TabParent().Children())
    {
        former->SetActive(false);
        former->Destroy();
    }
    int count = 0;
    for (const std::optional<std::string>& name : Banners.Answers(host))
        count += Guard([&]
        {
            const Ref<Node> tab = Node::Create("Banner", TabParent());
            Template::Named(*name)->Make(tab);
            tab->Add<BannerTab>();
            return 1;
        });

    GetNode().SetActive(count > 0);
    // With one banner the strip shows but the tab shower does not; with two or more both do.
    tabShower->GetNode().SetActive(count > 1);
    if (count == 0) return 0;
    Reload();
    if (count > 1) tabShower->InitUI();
    GoToTab(0, false).Start();
    return count;
}

Task<> BannerStrip::SlideIn()
{
    // A slide that still runs would pull at the same position as the new one.
    Tweens::KillTarget(GetNode());
    GetNode().SetLocalPosition({0, -500});
    return MoveLocalTo(GetNode(), {}, 0.5f).SetEase(Ease(EaseKind::OutBack, 0.5f)).Ended();
}

/// Whoever waits for it to slide in waits no longer.
void BannerStrip::OnDisabled()
{
    TabSwiper::OnDisabled();
    Tweens::KillTarget(GetNode());
}

void BannerStrip::BeginAutoSwipe()
{
    autoSwipe.emplace(*this, 1.5f, 1.f, false, Input::IsAnyDown);
    autoSwipe->Begin();
}
