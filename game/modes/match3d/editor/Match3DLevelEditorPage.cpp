/*
 * Runs the page on which 3D levels are made. Entering it loads a level into the controller and
 * builds the catalogue and the rows of settings. Clicks and fields change the controller's level
 * and redraw nothing themselves: OnUpdate() compares the box and goals with what was shown last,
 * and rebuilds both lists when they differ. Going to another level, data set or new level first
 * asks MayLeave(), and shows the rows again afterwards.
 */
#include "game/modes/match3d/editor/Match3DLevelEditorPage.h"

#include "engine/core/Words.h"
#include "engine/drawing/Opacity.h"
#include "engine/interface/InputField.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Template.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/lobby/CheatElements.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "game/modes/match3d/SizeData.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/MessageBoxPopup.h"
#include "platform/datasets/DataSetManager.h"

namespace Custom
{

REGISTER(SweetPreview)
REGISTER(Match3DLevelEditorPage, {"HotKey", "Save", "S: 저장 / save"}, {"HotKey", "SaveAndPlay", "P: 저장 후 플레이 / save and play"},
         {"HotKey", "Left", "Left: 이전 레벨 / the level before"}, {"HotKey", "Right", "Right: 다음 레벨 / the next level"},
         {"Cheat", "GoToMainScene", "Go To MainScene"})

static const ListEntry sweetsEditorRoute(SwitchSceneManager::Pages, PageType::Match3DLevelEdit, []
{
    return PageRoute{.pageName = "Match3DLevelEditorPage",
                     .sceneName = "Match3DLevelEditorScene",
                     .WaitUntilReady = []() -> Task<bool> { co_return ::Define::IsTesting(); }};
});

static const ListEntry sweetsEditorButton(CheatElements::Strip, 41, []
{
    return CheatElements::StripButton{"3D editor", [](const std::string& typed)
    {
        int number = 0;
        // Makers count from 1: "12" opens index 11. Text that is no number gives no index, and
        // OnWillEnter() then takes the last level.
        SwitchSceneManager::SwitchPage<Match3DLevelEditorPage>(FromText(number, typed) ? std::optional(number - 1) : std::nullopt);
    }};
});

// ---- a kind

void SweetPreview::Init(const std::string& newKind, float modelSize)
{
    kind = newKind;
    const Ref<Mesh> mesh = Mesh::Named(kind);
    MeshRenderer& shown = model->GetOrAdd<MeshRenderer>();
    shown.SetMesh(mesh);
    model->SetLayer(Layers::Number(ModelLayer));
    // The longer of width and height comes to modelSize: a mesh 2 wide and 4 high gets a scale of
    // 25 for a size of 100. Depth does not count.
    model->SetScale(modelSize / std::max(mesh->Size().x, mesh->Size().y));
    // Turned as it will lie in the tray, so that makers see the side that players see there.
    model->SetLocalRotation(Match3D::SizeDataLoader::Data().Find(kind).SlotRotation());
    icon->SetSprite(Match3D::PieceCount{kind}.Icon());
    // Drops all up to the first underscore. Without one, find gives npos, and adding 1 wraps to 0,
    // so the whole name stays.
    nameText->SetText(kind.substr(kind.find('_') + 1));
    SetMark(false);
}

void SweetPreview::ShowModel(bool isShown)
{
    model->SetActive(isShown);
    icon->GetNode().SetActive(!isShown);
}

// ---- the page

void Match3DLevelEditorPage::OnWillEnter()
{
    // Without testing there is no desk, and OnUpdate() does nothing either.
    if (!::Define::IsTesting()) return;
    desk.emplace();
    BeginWork();
    const int index = Param().value_or(-1);
    // No index, or a negative one, means the last level. If the file cannot be loaded, an empty
    // new level takes its place, so that the page has something to edit.
    if (!Load(index < 0 ? Match3D::Level::CountWithOwn() - 1 : index)) controller.NewLevel();
    ShowCatalogue();
    ShowRows();
    // Forces OnUpdate() to build the lists, even if the page is entered again with the same level.
    shownBox.clear();
}

void Match3DLevelEditorPage::OnDidLeave()
{
    EndWork();
    desk.reset();
}

bool Match3DLevelEditorPage::Load(int index)
{
    // The lambda gives true once Load() has returned; if it throws, the controller still holds its
    // former level.
    if (Guard([&] { return controller.Load(index), true; })) return true;
    // The same clamping as in the controller, so the message names the file that was really tried.
    const std::filesystem::path file = Match3D::MakersFiles::Level(Match3D::EditorController::Nearest(index));
    PopupUtility::ShowAsync<MessageBoxPopup>(
        MessageBoxTexts{"error", fmt::format("The file holds no box of sweets, or a damaged one.\n{}", file.string()), "ok", ""})
        .Start();
    return false;
}

Task<> Match3DLevelEditorPage::GoTo(int index)
{
    const int here = controller.LevelIndex(), nearest = Match3D::EditorController::Nearest(index);
    // A new level may stand past the last saved one. With ten saved and the new one at index 10,
    // going to 11 is clamped to 9, which lies on the other side; without the second test, a step
    // forward would lead back.
    if (nearest == here || (nearest < here) != (index < here)) co_return; // there is no other one on that side
    // Asks before it loads, since loading replaces the level and its unsaved changes.
    if (co_await MayLeave() && Load(index)) ShowRows();
}

/// For the whole game. It goes on at the level before.
Task<> Match3DLevelEditorPage::GoToAnotherDataset(std::string postfix)
{
    if (!co_await MayLeave()) co_return;
    DataSetManager::SetManualPostfix(postfix);
    // From the first level, index -1 is clamped to 0, so the first one is loaded again.
    if (Load(controller.LevelIndex() - 1)) ShowRows();
}

Task<> Match3DLevelEditorPage::NewLevel()
{
    if (!co_await MayLeave()) co_return;
    controller.NewLevel();
    ShowRows();
}

void Match3DLevelEditorPage::GoToMainScene() { SwitchSceneManager::SwitchPage(PageType::Level); }

bool Match3DLevelEditorPage::Save()
{
    // A level with a fault is not written at all. The result matters to SaveAndPlay(), which stays
    // here unless the file has been written.
    if (const std::string fault = controller.Edited().Fault(); !fault.empty())
    {
        MessageBoxAnim::Show(fault, 2000, 1);
        return false;
    }
    if (!Guard([&] { return controller.Save(), true; }))
    {
        MessageBoxPopup::TellOfLostFile(Match3D::MakersFiles::Level(controller.LevelIndex())).Start();
        return false;
    }
    MessageBoxAnim::ShowText(fmt::format("Level {} is saved", controller.LevelIndex() + 1), 1000, 1);
    return true;
}

void Match3DLevelEditorPage::SaveAndPlay()
{
    if (Save()) SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{controller.LevelIndex(), controller.Edited(), true});
}

// ---- the lists

void Match3DLevelEditorPage::ShowCatalogue()
{
    while (catalogue->ChildCount() > 0) catalogue->Child(0).DestroyNow();
    for (const std::string& kind : Match3D::EditorController::Catalogue())
    {
        SweetPreview& preview = *Template::Named("SweetPreview")->Make(catalogue.IfAlive())->Get<SweetPreview>();
        preview.Init(kind, 100);
        // Holds its own copy of the kind, as the list that the loop runs over is gone by the time
        // of a click.
        preview.Clicked.Add(*this, [this, kind](int button) { OnClickCatalogue(kind, button); });
    }
}

/// The second of two quick clicks puts it into the box, the right button takes it out.
void Match3DLevelEditorPage::OnClickCatalogue(const std::string& kind, int button)
{
    constexpr double doubleClickTerm = 0.5;
    // Times are kept by kind, so quick clicks on two different sweets don't make a double click. A
    // third quick click does no harm, as AddBoard() passes over a kind that is already there.
    if (button == SweetPreview::RightButton) controller.RemoveBoard(kind);
    else if (clickTime.contains(kind) && Frame.Time - clickTime[kind] < doubleClickTerm) controller.AddBoard(kind);
    clickTime[kind] = Frame.Time;
}

void Match3DLevelEditorPage::ShowBox()
{
    while (box->ChildCount() > 0) box->Child(0).DestroyNow();
    for (const auto& [kind, count] : controller.Edited().objects)
    {
        const Ref<Node> line = Template::Named("SweetInBox")->Make(box.IfAlive());
        SweetPreview& preview = *line->Get<SweetPreview>();
        preview.Init(kind, 64);
        preview.ShowModel(true);
        // The right button takes three away, the middle one does nothing, and others add three.
        // The kind is copied because the box may change while the line is shown. The line itself
        // is replaced in OnUpdate(), not in the midst of its own click.
        preview.Clicked.Add(*this, [this, kind = kind](int button)
        {
            if (button == SweetPreview::RightButton) controller.MinusCount(kind);
            else if (button != SweetPreview::MiddleButton) controller.PlusCount(kind);
        });
        line->Find("Count")->Get<Text>()->SetText(std::to_string(count));
        Toggle& goal = *line->Find("Goal")->Get<Toggle>();
        goal.SetOn(controller.ContainsMission(kind), false);
        goal.Changed.Add(*this, [this, kind = kind](bool isOn) { controller.ToggleMission(kind, isOn); });
        InputField& front = *line->Find("Front")->Get<InputField>();
        front.SetValue(std::to_string(controller.FrontCountOf(kind)), false);
        front.Ended.Add(*this, [this, kind = kind](const std::string& text)
        {
            // Text that is no number changes nothing; 0 takes the kind out of the front.
            if (int typed = 0; FromText(typed, text)) controller.InputFrontCount(kind, typed);
        });
    }
    constexpr size_t room = 10; // rows of two; more of them are smaller
    // Rounded up: 21 kinds need 11 rows and are drawn at 10/11 of the size, while up to 20 kinds
    // keep a scale of 1.
    const size_t rows = (controller.Edited().objects.size() + 1) / 2;
    box->SetScale(float(room) / float(std::max(rows, room)));
}

static int Sum(const std::vector<Match3D::PieceCount>& counts)
{
    return std::accumulate(counts.begin(), counts.end(), 0, [](int sum, const Match3D::PieceCount& one) { return sum + one.count; });
}

static std::string TotalsOf(const std::vector<Match3D::PieceCount>& counts)
{
    return fmt::format("총 개수 : {0}   종류 개수 : {1}\nSweets: {0}   Kinds: {1}", Sum(counts), counts.size());
}

void Match3DLevelEditorPage::ShowGoals()
{
    while (goals->ChildCount() > 0) goals->Child(0).DestroyNow();
    for (const Match3D::PieceCount& goal : controller.Edited().goals)
    {
        const Ref<Node> node = Template::Named("SweetInGoals")->Make(goals.IfAlive());
        SweetPreview& preview = *node->Get<SweetPreview>();
        preview.Init(goal.kind, 64);
        preview.ShowModel(showsGoalModels);
        node->Find("Count")->Get<Text>()->SetText(std::to_string(goal.count));
    }
    goalTotals->SetText(TotalsOf(controller.Edited().goals));
}

/// What is shown follows the level, whoever has changed it.
void Match3DLevelEditorPage::OnUpdate()
{
    // The desk exists from OnWillEnter() to OnDidLeave(), and stands for the page being in use.
    if (!desk) return;
    desk->Update();
    // Done in each frame, so marks, models and search follow at once without building the
    // catalogue anew.
    for (SweetPreview* preview : catalogue->GetAllBelow<SweetPreview>())
    {
        preview->SetMark(controller.Contains(preview->Kind()));
        preview->ShowModel(showsModels);
        const auto lower = [](std::string text)
        {
            // tolower is undefined for negative values, which a plain char can have outside ASCII;
            // hence the cast.
            std::ranges::transform(text, text.begin(), [](char c) { return char(std::tolower((unsigned char)c)); });
            return text;
        };
        // Kinds that don't match are faded, not removed, so the others keep their places. An empty
        // search is found in every name and fades none.
        preview->GetNode().Get<Opacity>()->SetAlpha(lower(preview->Kind()).find(lower(search)) != std::string::npos ? 1 : 0.15f);
    }
    const Match3D::Level& level = controller.Edited();
    // Whatever the lists must react to has to be part of this text. The counts in front are left
    // out, so typing one does not rebuild the lines.
    const std::string now = fmt::format("{} {} {} {}", controller.LevelIndex(), showsGoalModels, WriteJson(ToJson(level.objects)),
                                        WriteJson(ToJson(level.goals)));
    // Stores the new text and compares the former one, so each change leads to one rebuild.
    if (std::exchange(shownBox, now) == now) return;
    ShowBox();
    ShowGoals();
}

// ---- the rest of the level

void Match3DLevelEditorPage::ShowRows()
{
    // The rows keep this reference. It stays good when another level is loaded, because the
    // controller assigns into the same object.
    Match3D::Level& level = controller.Edited();
    const std::vector<std::string> sets{DataSetManager::MasterSetName}; // no other has 3D levels
    rows->Show({
        PanelRow::Text("Level", {[this] { return std::to_string(controller.LevelIndex() + 1); },
                                 [this](const std::string& text)
    {
        int number = 0;
        // Accepts 1 up to the number of levels, so "3" goes to index 2; anything else is ignored.
        if (FromText(number, Trim(text)) && number >= 1 && number <= Match3D::Level::CountWithOwn()) GoTo(number - 1).Start();
    }}),
        PanelRow::Choice("Data set", sets,
                         {[] { return 0; }, [this, sets](int chosen) { GoToAnotherDataset(sets.at(size_t(chosen))).Start(); }}),
        PanelRow::Text("Author", PanelValue<std::string>::Of(level.author)),
        PanelRow::Text("Seconds", {[&level] { return fmt::format("{}", level.seconds); },
                                   [&level](const std::string& text)
    {
        // Whole seconds alone can be typed: "90" sets 90, which the next row shows as 01:30. Other
        // text leaves the time as it is.
        if (int typed = 0; FromText(typed, Trim(text))) level.seconds = float(typed);
    }}),
        PanelRow::Info([&level] { return fmt::format("={:02}:{:02}", int(level.seconds) / 60, int(level.seconds) % 60); }),
        PanelRow::Choice(
            "Difficulty", {"Normal", "Hard", "SuperHard", "ExtremeHard"},
            {[&level] { return int(level.difficulty); }, [&level](int value) { level.difficulty = Match3D::Difficulty(value); }}),
        PanelRow::Info([&level] { return TotalsOf(level.objects); }),
        PanelRow::Info([&level] { return fmt::format("Front : Total {0} of {1}", Sum(level.inFront), level.objects.size()); }),
        PanelRow::Info(
            [&level]
    {
        // The same test that Save() makes, so makers can read here why a level would be refused.
        const std::string fault = level.Fault();
        return fault.empty() ? "It can be won." : "Not yet: " + fault;
    }),
        PanelRow::Switch("Catalogue in 3D", PanelValue<bool>::Of(showsModels)),
        PanelRow::Switch("Goals in 3D", PanelValue<bool>::Of(showsGoalModels)),
        PanelRow::Text("Search", PanelValue<std::string>::Of(search)),
        PanelRow::Buttons({{"Previous", [this] { Left().Start(); }},
                           {"Next", [this] { Right().Start(); }},
                           {"Play", [this] { SaveAndPlay(); }},
                           {"Save", [this] { Save(); }},
                           {"New", [this] { NewLevel().Start(); }},
                           {"Sizes", [] { SwitchSceneManager::SwitchPage(PageType::Match3DSizeEdit); }},
                           {"To the lobby", [this] { GoToMainScene(); }}}),
    });
}

}
