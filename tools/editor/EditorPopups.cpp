/*
 * Fills the editor's popups from the parameter they are opened with, and tells the board's input
 * when one of them is in front. GoalPopup answers with a place in the game's list of missions and
 * changes nothing itself. The popups for colours and creators write straight into the object they
 * were given, so closing them takes nothing back. Those two also share the function that brings
 * the panel to the pointer.
 */
#include "tools/editor/EditorPopups.h"

#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/drawing/Canvas.h"
#include "engine/input/Input.h"
#include "engine/interface/Layout.h"
#include "engine/scene/Template.h"
#include "engine/text/AsWritten.h"
#include "game/rules/blockers/CustomCollectColorPiece.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/ui/MessageBoxPopup.h"
#include "match3/play/EditGameController.h"
#include "match3/play/Mission.h"
#include "match3/view/InputHandler.h"
#include "tools/levels/SketchWords.h"

namespace Custom
{

using Q7NModule::Fennix::PanelRow, Q7NModule::Fennix::PanelValue;

REGISTER(GoalPopup)
REGISTER(EditPreviewPopup)
REGISTER(CollectColorPopup)
REGISTER(CreatorSelectionPopup)

static const AtStart coverTheBoard(StartStage::CodeLoaded, []
{
    // Set once, but asked anew at each call, so it goes by the popup that is current then. A new
    // popup that should cover the board has to be added to this list.
    View::InputHandler::IsCovered = []
    {
        const auto popup = PopupUtility::CurrentPopup();
        return popup.As<GoalPopup>() || popup.As<EditPreviewPopup>() || popup.As<CollectColorPopup>() ||
               popup.As<CreatorSelectionPopup>() || popup.As<MessageBoxPopup>();
    };
});

// ---- a goal

static std::string WordsOf(const Mission& mission)
{
    // The mission must have an entity, as it is dereferenced here. Both callers look for that
    // first.
    return SketchWords(CustomGameInitializer::Initializer()).Write(*mission.MissionEntity(), SketchWords::Use::Goal);
}

/// The list has them in Korean alone.
static std::string Headline(const std::string& name)
{
    static const std::map<std::string, std::string, std::less<>> inEnglish{{"> 노멀 피스 <", "Pieces"},
                                                                           {"> 고정 피스 <", "Those that stay in place"},
                                                                           {"> 무버블 피스 <", "Those that can be moved"},
                                                                           {"> 싱커 미션 <", "Those that sink"},
                                                                           {"> LAYER가 다른 피스들 <", "On other layers"},
                                                                           {"> 스프레더 <", "Those that spread"},
                                                                           {"> 영역 지정 엔티티들 <", "Areas"},
                                                                           {"> 기타 미션 <", "Others"}};
    // The name has to match a key exactly, signs and blanks included: "> 스프레더 <" becomes "Those
    // that spread   > 스프레더 <". A name that is not in the map is shown as it is.
    const auto found = inEnglish.find(name);
    return AsWritten(found == inEnglish.end() ? name : fmt::format("{}   {}", found->second, name));
}

std::string GoalPopup::NameOf(const Mission& mission)
{
    // A mission with an entity is named by the first part of its words. One without is looked up
    // among the game's missions, where CompareTo gives 0 for an equal one, and an entry without a
    // mission is passed over. Failing both, its own ToString has to do.
    if (mission.MissionEntity()) return SketchWords::Split(WordsOf(mission)).front();
    for (const auto& [name, headline] : CustomGameInitializer::Initializer().Missions())
        if (headline && headline->CompareTo(&mission) == 0) return AsWritten(name);
    return mission.ToString();
}

void EditPreviewPopup::OnWillEnter()
{
    // "Level 12-Board" has its last dash at 8, which gives "Level 12" and "-Board". Without a dash
    // the cut is at 0: the title stays empty and the whole text goes into the layout.
    const size_t dash = Param().rfind('-'), cut = dash == std::string::npos ? 0 : dash;
    title->SetText(Param().substr(0, cut));
    layout->SetText(Param().substr(cut));
}

/// In a wide window there is room for more of them beside each other, and so they are larger.
void GoalPopup::OnWillEnter()
{
    title->SetText(Param().title);
    while (goals->ChildCount() > 0) goals->Child(0).DestroyNow();
    const bool isWide = Screen::Size().x > Screen::Size().y;
    // Has to come before the room for the list is worked out from the panel's size at the end.
    if (isWide) panel->SetSize({1560, panel->Size().y});
    const auto& missions = CustomGameInitializer::Initializer().Missions();
    const SketchWords words(CustomGameInitializer::Initializer());
    // A controller without a view: the pictures need one to be created with, but no board is
    // shown.
    const auto board = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
    // Goals that follow each other share this row. A headline or a gap empties it, so the next
    // goal starts a new one.
    Ref<Node> row;
    // Counts the skipped gaps too, because both the chosen place and the answer are places in the
    // full list.
    for (int i = 0; i < int(missions.size()); ++i)
    {
        const auto& [name, mission] = missions[size_t(i)];
        const bool isGoal = mission && mission->MissionEntity();
        if (!isGoal) row = nullptr;
        // An entry with no mission at all gets past this and is shown as "none".
        if (mission && !isGoal && name.empty()) continue; // the gap before the next headline
        if (isGoal && !row)
        {
            row = Template::Named("GoalRow")->Make(goals.IfAlive());
            // Twenty goals under one headline fill two lines in a wide window, 18 and 2, and three
            // in an upright one, 9, 9 and 2.
            row->Get<GridLayout>()->SetColumns(isWide ? 18 : 9);
        }
        const Ref<Node> node = isGoal ? Template::Named("GoalOption")->Make(row) : Template::Named("GoalHeadline")->Make(goals.IfAlive());
        node->Find("Name")->Get<Text>()->SetText(isGoal ? NameOf(*mission) : mission ? Headline(name) : "none");
        node->Find("Chosen")->SetActive(i == Param().chosen);
        node->Get<Button>()->Clicked.Add(*node, [this, i] { Close(i); });
        if (!isGoal) continue;
        // as one that a level's file names: the list has some of the framework's kinds, which nobody sees
        const Ref<Entity> shown = words.Read(SketchWords::Split(WordsOf(*mission)), SketchWords::Use::Goal);
        const Ptr<View::EntityView> view = View::ViewFactory::CreateEntityView(board, nullptr, *shown, DrawMode::MISSION_FOR_PLACEMENT);
        view->GetNode().SetParent(node->Find("Picture"), false);
        // Kept together with its entity until OnDidLeave clears the list.
        pictures.push_back(std::make_unique<View::PassingView>(view, shown));
    }
    const Vector2 size = goals->Get<Layout>()->PreferredSize(), room = panel->Size() - Vector2(70, 200);
    goals->SetSize(size); // to which the headlines are stretched
    // The tighter side decides, so that the whole list fits. With a panel of 1560 by 1100 the room
    // is 1490 by 900; a list of 2980 by 1000 would need 0.5 and 0.9, and gets 0.5. A short list is
    // enlarged, since nothing holds the scale at 1.
    goals->SetScale(std::min(room.x / size.x, room.y / size.y));
}

// ---- beside what they change

void UpdatePopupPositionToMousePosition(const Node& popup)
{
    const Canvas* canvas = popup.GetAbove<Canvas>();
    const Ptr<Camera> camera = canvas ? canvas->GetCamera() : Camera::Main();
    const Ptr<Node> panel = popup.Find("Panel");
    const Vector2 pointer = Vector2(popup.ToLocal(camera->ScreenToPlane(Input::Pointer()))), half = panel->Size() / 2;
    const Rect screen = popup.LocalRect();
    // Unlike std::clamp this also has a defined result when least is above most, as happens when
    // the panel is larger than the screen: it then gives one of the two bounds.
    const auto within = [](float value, float least, float most) { return value < least ? least : value > most ? most : value; };
    // The place is that of the panel's middle, half a panel right of the pointer and half a panel
    // below it. On a screen from -500 to 500, a panel 400 wide with the pointer at 0 is put at
    // 200, so its left edge is at the pointer. With the pointer at 450 it would be at 650, is held
    // at 300, and ends at the screen's edge.
    const Vector2 place(within(pointer.x + half.x, screen.x + half.x, screen.x + screen.width - half.x),
                        within(pointer.y - half.y, screen.y + half.y, screen.y + screen.height - half.y));
    const float top = screen.y + screen.height; // the log counts from the upper left corner
    const Rect rect = panel->LocalRect();
    // For a panel that fits, its y is zero or negative here, while the mouse's y grows downwards.
    Q7NLogger::Log("PopupUtility.CreatePopup: ({:.2f}, {:.2f}), mouse: ({}, {}), rect: (x:{:.2f}, y:{:.2f}, width:{:.2f}, height:{:.2f})",
                   place.x - half.x - screen.x, place.y + half.y - top, pointer.x - screen.x, top - pointer.y, rect.x, rect.y, rect.width,
                   rect.height);
    panel->SetLocalPosition(place);
}

// ---- the colours of a piece

void CollectColorPopup::OnWillEnter()
{
    // Placed only once: when OnUpdate draws the lines anew, the panel stays where it is.
    UpdatePopupPositionToMousePosition(GetNode());
    Draw();
}

/// A line for each colour that it wants, and a button for each that could be added.
void CollectColorPopup::Draw()
{
    // Wanted() dereferences the optional list, so a piece without one gets an empty one first.
    if (!Param()->parameter.colorIndices) Param()->parameter.colorIndices.emplace();
    shown = Wanted().size();
    const std::vector<std::string>& names = Param()->ColorNames();

    std::vector<PanelRow> lines;
    for (size_t i = 0; i < shown; ++i)
    {
        // The getter checks its index because, after a removal, an old line can be read once more
        // before the lines are drawn anew.
        const PanelRow line =
            PanelRow::Choice(fmt::format("Colour {}", i + 1), names,
                             {[this, i] { return i < Wanted().size() ? Wanted()[i] : 0; }, [this, i](int color) { Wanted()[i] = color; }});
        const bool isLast = shown == 1; // nothing could break a piece without any
        lines.push_back(isLast ? line : line.Removable([this, i] { Wanted().erase(Wanted().begin() + long(i)); }));
    }
    std::vector<Q7NModule::Fennix::PanelButton> buttons;
    // The number stored is the colour's place among the names. The same colour may be added again,
    // for one more hit.
    for (int color = 0; color < int(names.size()); ++color)
        buttons.push_back({"+ " + names[size_t(color)], [this, color] { Wanted().push_back(color); }});
    lines.push_back(PanelRow::Buttons(std::move(buttons)));
    rows->Show(lines);
}

void CollectColorPopup::OnUpdate()
{
    // The buttons change only the list; the lines are replaced here, not inside the handler of one
    // of them. Picking another colour keeps the count and needs no new lines.
    if (shown != Wanted().size()) Draw();
}

auto CollectColorPopup::Samples() const -> std::vector<Sample> { return {Ref<CollectColorPiece>(New<CustomCollectColorPiece>())}; }

// ---- what a creator makes

std::string NameForMakers(const CreatorDetail& detail)
{
    return fmt::format("{}, {}", SketchWords(CustomGameInitializer::Initializer()).Write(*detail.entity), detail.name);
}

void CreatorSelectionPopup::OnWillEnter()
{
    UpdatePopupPositionToMousePosition(GetNode());
    std::vector<PanelRow> lines;
    // The switch works on the selection's own field, hence the reference that is not const: with a
    // copy the creator would stay as it was. The first detail that fits gives the name, and the
    // break keeps a second one from adding another switch. A selection that no detail fits gets no
    // line.
    for (CreatorSelectionParameter& selection : Param()->parameter.creatorSelections)
        for (const CreatorDetail& detail : Param()->CreatorDetails())
            if (detail.entity->IsValidCreation(*selection.createdEntity))
            {
                lines.push_back(PanelRow::Switch(NameForMakers(detail), PanelValue<bool>::Of(selection.selected)));
                break;
            }
    rows->Show(lines);
}

auto CreatorSelectionPopup::Samples() const -> std::vector<Sample>
{
    return {Ref<Creator>(New<DefaultCreator>(CustomGameInitializer::Initializer().CreatorEntities()))};
}

}
