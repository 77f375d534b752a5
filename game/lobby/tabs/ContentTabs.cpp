/*
 * Makes the content of a lobby tab at its first showing and passes later events on to it. Prepare
 * looks up the part's name by the tab's number, builds it and runs Init; Tell reaches the content
 * only after that has succeeded.
 */
#include "game/lobby/tabs/ContentTabs.h"

#include "engine/core/Clock.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/NamedFailure.h"

REGISTER(ContentTab)
REGISTER(TabShop)
REGISTER(TabLeaderBoard)
REGISTER(TabTeam)

bool ContentTab::Prepare(const std::string& trackerName)
{
    // Both are checked, since content whose Init failed is kept and only Init is tried again.
    if (content && isInitialized) return false;
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get(trackerName);
    if (!content)
        if (const auto name = Contents.Call(int(GetTabType())))
        {
            content = MakeLobbyPart<ITabContent>(*name, *contentParent);
            // The interface is not itself a component, so this casts across to the object's other
            // base; a reference cast throws if there is none.
            if (content) dynamic_cast<Component&>(*content).GetNode().Stretch();
        }
    emptyView->SetActive(!content);
    // Init returns nothing, so the comma supplies the true that marks success.
    isInitialized = content && Guard([&] { return NameFailure(trackerName + " : ", [&] { return content->Init(), true; }); });
    return isInitialized;
}

void ContentTab::Tell(void (ITabContent::*operation)())
{
    if (content && isInitialized) Guard([&] { (*content.*operation)(); });
}

void TabShop::OnWillLoad()
{
    Tab::OnWillLoad();
    // A first showing has just run Init and needs no Refresh. After a failure Prepare is false
    // too, but then Tell does nothing.
    if (!Prepare("TabShop.OnWillLoad")) Tell(&ITabContent::Refresh);
}

void TabLeaderBoard::OnWillLoad()
{
    Prepare("Load_TabInternal_Vudazadaz");
    Tab::OnWillLoad();
    Refresh();
}

void TabLeaderBoard::OnDidUnload()
{
    Tell(&ITabContent::Abandon);
    Tab::OnDidUnload();
}

void TabTeam::Initialize(Q7NModule::TabSwiper& parent)
{
    Tab::Initialize(parent);
    InitializeInternalAsync().Start();
}

Task<> TabTeam::InitializeInternalAsync()
{
    co_await Frame.Next(WhileInUse());
    ServiceStart.Run();
}

void TabTeam::OnWillLoad()
{
    Tab::OnWillLoad();
    Prepare("TabTeam.InitAsync");
    Tell(&ITabContent::Refresh);
}
