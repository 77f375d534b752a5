/*
 * Builds the lines of the level inspector from the parts entered in Components. A loaded level, a
 * picked tab or a changed goal calls Redraw, which hides the lines and marks them stale; OnUpdate
 * then has CreateComponents destroy them and make those of the shown tab. For the length of one
 * build an EditedLevel carries the inspector, the board and the redraw callback to the parts, and
 * its drawers turn goals into rows. The rows outlive it, so what they write to stays in held until
 * the next build.
 */
#include "tools/editor/EditInspectorUI.h"

#include "engine/interface/Button.h"
#include "engine/interface/Layout.h"
#include "engine/scene/Template.h"
#include "match3/model/IGameInitializer.h"
#include "match3/play/MissionKinds.h"
#include "tools/editor/EditGameView.h"
#include "tools/editor/EditorPopups.h"
#include "tools/editor/SettingEditors.h"

namespace Custom
{

using Q7NModule::Fennix::PanelRow, Q7NModule::Fennix::PanelRows;

REGISTER(EditInspectorUI)

// ---- numbers

PanelRow EditedLevel::IntSlider(std::string name, Value<int> value)
{
    return PanelRow::FreeSlider(std::move(name), {0, 100}, std::move(value));
}

PanelRow EditedLevel::FloatSlider(std::string name, float& value) const
{
    // The row keeps a reference to value, so its owner must live as long as the row: a setting
    // that is in held already, or something given to Keep.
    return PanelRow::FreeSlider(std::move(name), {0, 1, 0.01f}, Of(value));
}

// ---- goals

static IGoal* GoalOf(const Ref<Mission>& mission) { return mission ? dynamic_cast<IGoal*>(&mission->GetParameter()) : nullptr; }

/// A goal that is counted on the board follows each change of it.
static void Recount(const Ref<Mission>& mission, EditGameController& controller, const EditedLevel::Tiles& tiles)
{
    if (IGoal* goal = GoalOf(mission); goal && goal->AutoCalculatedGoal()) mission->AfterInitialize(controller, tiles());
}

/// 0 for no goal, and -1 for one that the game's list does not offer.
static int IndexOf(const Ref<Mission>& mission, const IGameInitializer::Named<Mission>& choices)
{
    if (!mission) return 0;
    // An empty choice is skipped here, since a missing mission has been answered with 0 above; the
    // first entry of the list therefore has to be the one for no goal.
    for (int i = 0; i < int(choices.size()); ++i)
        if (const Ref<Mission>& choice = choices[size_t(i)].second; choice && choice->CompareTo(mission.Get()) == 0) return i;
    return -1;
}

// The arguments are taken by value because the coroutine goes on after the popup closes, when the
// row that started it may be gone.
static Task<> PickGoal(std::string name, EditedLevel::Value<Ref<Mission>> slot, EditedLevel::Tiles tiles, Ref<EditInspector> inspector,
                       std::function<void()> redraw)
{
    const auto& choices = inspector->Controller().Initializer().Missions();
    const int former = IndexOf(slot.get(), choices);
    const std::optional<int> picked = co_await PopupUtility::ShowAsync<GoalPopup>(GoalChoice{std::move(name), former});
    if (!picked || *picked == former) co_return;
    const Ref<Mission>& prototype = choices[size_t(*picked)].second;
    // A clone, so that counts set for this level do not end up in the game's list of choices.
    const Ref<Mission> mission = prototype ? prototype->Clone() : nullptr;
    if (mission) mission->AfterInitialize(inspector->Controller(), tiles());
    if (IGoal* goal = GoalOf(mission); goal && goal->GoalCount() < 1) // all that are there, if any
    {
        // Recount passes over goals that are not automatic, so the flag has to be on before it. If
        // the board then gives 12, the flag stays on; if it gives 0, the flag goes off again and
        // the number can be typed.
        goal->AutoCalculatedGoal() = true;
        Recount(mission, inspector->Controller(), tiles);
        goal->AutoCalculatedGoal() = goal->GoalCount() > 0;
    }
    slot.set(mission);
    inspector->SetModified(true);
    redraw();
}

void EditedLevel::MissionDrawer(Rows& rows, std::string name, Value<Ref<Mission>> slot, Tiles tiles) const
{
    // The rows run long after this EditedLevel, a local of CreateComponents, is gone. Their
    // lambdas therefore hold this reference and copies of the arguments, and must not capture
    // this.
    const Ref<EditInspector> inspector(&Inspector);
    rows.push_back(PanelRow::Pick(name, [slot]
    {
        const Ref<Mission> mission = slot.get();
        return mission ? GoalPopup::NameOf(*mission) : "none";
    }, [=, redraw = Redraw] { PickGoal(name, slot, tiles, inspector, redraw).Start(); }));

    const Ref<Mission> mission = slot.get();
    if (!mission || mission->Index() == MissionIndex::NONE) return;
    if (GoalOf(mission)) HowMany(rows, mission, std::move(tiles));
    else
        rows.push_back(
            PanelRow::Info([=] { return fmt::format("On the board now: {}", mission->GetRemainCount(inspector->Controller())); }));
    for (const Ref<MissionEditor>& editor : EditorInitializer::MissionEditors.Answers())
    {
        if (editor->Index != mission->Index()) continue;
        // Kept before its rows are made, as they may call back into the editor for as long as they
        // are shown.
        Keep(editor);
        std::ranges::copy(Guard([&] { return editor->DrawEditorInspector(*this, *mission); }), std::back_inserter(rows));
    }
}

// The mission must have a goal, as GoalOf is dereferenced in the lambdas; MissionDrawer checks
// that before it calls.
void EditedLevel::HowMany(Rows& rows, const Ref<Mission>& mission, Tiles tiles) const
{
    const Ref<EditInspector> inspector(&Inspector);
    const auto isAuto = [mission] { return GoalOf(mission)->AutoCalculatedGoal(); };
    // Each reading recounts first, so an automatic goal follows the board without being told of
    // changes, while a fixed one comes through Recount as it was typed.
    const Value<int> goal = Of<int>([=]
    {
        Recount(mission, inspector->Controller(), tiles);
        return GoalOf(mission)->GoalCount();
    }, [mission](int count) { GoalOf(mission)->GoalCount() = count; });
    rows.push_back(PanelRow::Value("How many", goal).While([isAuto] { return !isAuto(); }));
    rows.push_back(PanelRow::Switch("All on the board", Of<bool>(isAuto, [=](bool isOn)
    {
        // The flag comes before the count, because Recount looks at it: switched on, the goal
        // takes the board's number at once; switched off, it keeps the last one as a start for
        // typing.
        GoalOf(mission)->AutoCalculatedGoal() = isOn;
        Recount(mission, inspector->Controller(), tiles);
    })));
}

// ---- the panel

void EditInspectorUI::Initialize(EditInspector& edited, EditGameView& board)
{
    inspector = &edited;
    view = &board;
    edited.OnLoadLevel.Add(*this, [this]
    {
        // Forgetting the folds lets each part begin with its own isFolded again.
        folded.clear();
        isNewLevel = true;
        Redraw();
    });
    ShowTabBar();
}

void EditInspectorUI::ShowTabBar()
{
    while (tabBar->ChildCount() > 0) tabBar->Child(0).DestroyNow();
    for (const auto& tab : NamesOf(InspectorTab()).Items())
    {
        const Ref<Node> node = Template::Named("EditorTab")->Make(tabBar.IfAlive());
        for (Text* text : node->GetAllBelow<Text>(true)) text->SetText(std::string(tab.name));
        Toggle& toggle = *node->Get<Toggle>();
        toggle.SetOn(InspectorTab(tab.value) == shownTab, false);
        // Added after the toggle has been set, so building the bar does not call Show. The toggle
        // that goes off is ignored, as the one that goes on does the drawing.
        toggle.Changed.Add(*this, [this, shown = InspectorTab(tab.value)](bool isOn)
        {
            if (isOn) Show(shown);
        });
    }
}

void EditInspectorUI::Show(InspectorTab tab)
{
    shownTab = tab;
    Redraw();
}

void EditInspectorUI::Redraw()
{
    // Calls that come before the next update share one rebuild.
    isStale = true;
    componentRoot->SetActive(false);
}

void EditInspectorUI::OnUpdate()
{
    // Without an inspector the flag is not touched, so a redraw asked for too early is made up for
    // once there is one.
    if (inspector && std::exchange(isStale, false)) CreateComponents();
}

/// Settings of the level that no tab shows are kept as they are.
static void TellOfOthers(const std::vector<Ref<GlobalSetting>>& settings, const std::vector<std::vector<EditInspectorUI::Part>>& components)
{
    for (const Ref<GlobalSetting>& each : settings)
    {
        const GlobalSetting& setting = *each;
        const auto hasPart = [&](const auto& parts)
        { return std::ranges::any_of(parts, [&](const EditInspectorUI::Part& part) { return part.edits == setting.Index(); }); };
        if (std::ranges::none_of(components, hasPart)) Q7NLogger::LogWarning("Component Not Found: {0}", ShortName(typeid(setting)));
    }
}

void EditInspectorUI::CreateComponents()
{
    while (componentRoot->ChildCount() > 0) componentRoot->Child(0).DestroyNow();
    componentRoot->SetActive(true);
    const auto& settings = inspector->Controller().GlobalSettings();
    // This lets go of the former settings and mission editors, so it has to follow the destruction
    // of the rows that used them. Keep adds to the same list during the build.
    held.assign(settings.begin(), settings.end());
    const EditedLevel level(*inspector, *view, [self = Weak<EditInspectorUI>(this)] { self->Redraw(); }, held);
    // Parts of all tabs are asked for, not just the shown one, since TellOfOthers has to know
    // whether a setting has a part anywhere.
    const std::vector<std::vector<Part>> components = Components.Answers(level);
    if (std::exchange(isNewLevel, false)) TellOfOthers(settings, components);
    for (const std::vector<Part>& parts : components)
        for (const auto& [tab, part, setting] : parts)
        {
            if (tab != shownTab) continue;
            const Ref<Node> node = Template::Named("InspectorPart")->Make(componentRoot.IfAlive());
            Node& rows = *node->Find("Rows");
            Toggle& unfolded = *node->GetBelow<Toggle>(true);
            for (Text* text : unfolded.GetNode().GetAllBelow<Text>(true))
            {
                text->SetStyle(part.style);
                text->SetText(part.title);
            }
            // The first time a title comes up its own isFolded is stored; after that the stored
            // state wins, so a redraw leaves folds alone. Parts with the same title share one
            // state.
            const bool isFolded = folded.try_emplace(part.title, part.isFolded).first->second;
            unfolded.SetOn(!isFolded, false);
            rows.SetActive(!isFolded);
            // The title is copied because the parts die with this function, while the listener
            // stays with the node.
            unfolded.Changed.Add(*node, [this, title = part.title, shown = Weak<Node>(&rows)](bool isOn)
            {
                folded[title] = !isOn;
                shown->SetActive(isOn);
            });
            rows.Get<PanelRows>()->Show(part.rows);
        }
}

}
