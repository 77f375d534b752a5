#include "ui_framework/makers/FennixManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/input/Input.h"
#include "engine/interface/Button.h"
#include "engine/interface/Layout.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Text.h"
#include "foundation/utility/ProfileHooks.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/makers/CheatManager.h"

namespace Q7NModule::Fennix
{

using namespace Engine;
using Core::EscapeButtonHandler;

REGISTER(FennixObject)

static const AtStart listensToTheGesture(StartStage::Earliest, [] { Program::At(FrameStage::Updates, FennixManager::Step); });

static const ListEntry cheatTab(FennixManager::Tabs, 40,
                                [] { return PanelTab{"Cheat", [] { return std::vector{PanelRow::Buttons(CheatManager::Buttons())}; }}; });

// ---- the door

static Weak<FennixObject> panel;

bool FennixManager::IsActive() { return panel && panel->GetNode().IsActive(); }

const Node* FennixManager::Panel() { return panel ? &panel->GetNode() : nullptr; }

static bool CanOpen() { return ProfileHooks::IsEnableCheat() && !FennixManager::IsActive(); }

void FennixManager::OpenFennix()
{
    if (!CanOpen()) return;
    if (!panel)
    {
        Log::Info("<color=cyan>CreateFennixManager</color>");
        const Ref<Node> node = Template::Named("FennixObject")->Make();
        Scenes::Keep(*node);
        panel = node->Get<FennixObject>();
    }
    panel->Open();
}

void FennixManager::CloseFennix()
{
    if (IsActive()) panel->OnClickClose();
}

void FennixManager::ShowAgain()
{
    if (IsActive()) panel->ShowTab();
}

void FennixManager::Step()
{
    const auto isHeld = []
    {
        const auto held = [](const Touch& touch) { return touch.phase < Touch::Phase::Ended; };
        return std::ranges::count_if(Input::Touches(), held) > 2 ||
               std::ranges::any_of(Input::Touches(), [&](const Touch& touch) { return touch.id == -2 && held(touch); });
    };
    if (!isDetecting || !isHeld())
    {
        isAccepted = false;
        gestureElapsed = 0;
        return;
    }
    gestureElapsed += Frame.RealDelta;
    if (gestureElapsed <= GestureSecond || std::exchange(isAccepted, true) || !CanOpen()) return;
    Input::CancelTouches(); // what lies below shall not take them for taps
    OpenFennix();
}

// ---- the panel

void FennixObject::Open()
{
    GetNode().SetActive(true);
    EscapeButtonHandler::Instance().PushListener(this);
    tabs = FennixManager::Tabs.Answers();
    if (std::ranges::find(tabs, chosen, &PanelTab::title) == tabs.end()) chosen = tabs.empty() ? "" : tabs.front().title;
    ShowTabBar();
    MakeViews();
    ShowTab();
}

void FennixObject::OnClickClose()
{
    EscapeButtonHandler::Instance().RemoveListener(*this);
    GetNode().SetActive(false);
}

void FennixObject::ShowTabBar()
{
    while (tabBar->ChildCount() > 0) tabBar->Child(0).DestroyNow();
    const int columns = std::max(3, int(tabs.size() + 1) / 2);
    GridLayout& grid = *tabBar->Get<GridLayout>();
    grid.SetColumns(columns);
    grid.SetCell({tabBar->Size().x / float(columns), tabBar->Size().y / 2});
    for (const PanelTab& tab : tabs)
    {
        const Ref<Node> node = Template::Named("FennixTabView")->Make(tabBar.IfAlive());
        for (Text* text : node->GetAllBelow<Text>(true)) text->SetText(tab.title);
        Toggle& toggle = *node->Get<Toggle>();
        toggle.SetOn(tab.title == chosen, false);
        toggle.Changed.Add(*this, [this, title = tab.title](bool isOn)
        {
            if (!isOn) return;
            chosen = title;
            ShowTab();
        });
    }
}

void FennixObject::MakeViews()
{
    for (const PanelTab& tab : tabs)
    {
        Weak<Node>& view = views[tab.title];
        if (view) continue;
        const Ref<Node> made = Template::Named(tab.viewName)->Make(viewParent.IfAlive());
        made->SetActive(false);
        view = made;
    }
}

void FennixObject::ShowTab()
{
    for (const auto& [title, view] : views) view->SetActive(title == chosen);
    const auto tab = std::ranges::find(tabs, chosen, &PanelTab::title);
    if (tab != tabs.end() && tab->rows) views[chosen]->GetBelow<PanelRows>(true)->Show(tab->rows());
}

}
