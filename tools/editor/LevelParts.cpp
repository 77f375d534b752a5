// The inspector's parts about the level as a whole: its file, goals, points, difficulty, size and cameras.
#include "engine/core/TellFailure.h"
#include "engine/core/Words.h"
#include "engine/device/FileBrowser.h"
#include "engine/store/Folders.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/MessageBoxPopup.h"
#include "game/ui/PopupUtility.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/GlobalSettings.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/authoring/LevelSheet.h"
#include "tools/editor/EditGameView.h"
#include "tools/editor/EditInspectorUI.h"
#include "tools/editor/LevelFile.h"

namespace Custom
{

using Q7NModule::DataSetManager::DataSetManager;
using Q7NModule::Fennix::PanelRow;
using Parts = std::vector<EditInspectorUI::Part>;

// Builds panels for the level inspector by adding functions to EditInspectorUI::Components, where
// each ListEntry takes an EditedLevel and returns the parts to show. An entry returns no parts
// where the level lacks the global setting that it edits. Rows hold getter and setter pairs that
// work on the live level or on small values shared between a panel's own fields and buttons. Those
// closures are used after the entry has returned, so what they refer to must outlive the call.
// Work on the sheet and changes of folder or number are tasks which a button or choice starts
// without waiting for them.
static constexpr const char* MovesName = "Moves";

// ---- the level and its file

/// The folders of the game's own levels, by what they hold.
static const std::vector<std::pair<std::string, std::string>>& KnownFolders()
{
    // Filled on the first call and the same from then on, so an index into it keeps its meaning.
    // Each set adds three entries in a row: with two sets, the second one's "mini 1" has index 4.
    static const auto folders = []
    {
        std::vector<std::pair<std::string, std::string>> all;
        for (const std::string& set : DataSetManager::Postfixes())
        {
            all.emplace_back(set, LevelFile::FolderOf(set, "000_NORMAL"));
            all.emplace_back(set + " mini 1", LevelFile::FolderOf(set, "003_MINIGAME"));
            all.emplace_back(set + " mini 2", LevelFile::FolderOf(set, "004_MINIGAME2"));
        }
        return all;
    }();
    return folders;
}

// The value of the "Levels" choice is an index into KnownFolders(), plus one index past its end
// that stands for a folder outside the list.
static EditedLevel::Value<int> KnownFolder(const Ref<EditInspector>& inspector)
{
    return {[]
    {
        const auto& known = KnownFolders();
        // When no entry has the current path, find gives the end and the difference is the size of
        // the list. With six known folders that is 6, the position of the extra choice added by
        // the caller.
        return int(std::ranges::find(known, EditInspector::SavePath(), &std::pair<std::string, std::string>::second) - known.begin());
    }, [inspector](int index)
    {
        // The extra choice has no path to go to, so picking it starts nothing and the getter goes
        // on reporting the folder in use.
        if (index < int(KnownFolders().size())) inspector->ChangeFolder(KnownFolders()[size_t(index)].second).Start();
    }};
}

/// "0-8"
static std::optional<MinMax> ReadRange(const std::string& text)
{
    // The first dash divides the text, so the lower number cannot carry a minus sign: "-3-8" has
    // nothing before its dash.
    const size_t dash = text.find('-');
    MinMax range;
    // The test for a missing dash must come first. Without it npos + 1 would wrap to 0, both
    // halves would be the whole text, and a plain "7" would pass as 7 to 7.
    if (dash == text.npos || !FromText(range.min, Trim(text.substr(0, dash))) || !FromText(range.max, Trim(text.substr(dash + 1))))
        return std::nullopt;
    return range;
}

/// Three lines at most.
static std::string Truncate(const std::string& text)
{
    // Starts at npos so that end + 1 wraps to 0 and the first search begins at the start of the
    // text.
    size_t end = text.npos;
    for (int line = 0; line < 3; ++line)
    {
        end = text.find('\n', end + 1);
        if (end == text.npos) return text;
    }
    // Reached only when a third line break was found, and cuts just before it: "a\nb\nc\nd"
    // becomes "a\nb\nc". A text with two breaks or fewer has already been returned whole.
    return text.substr(0, end);
}

static void Tell(const std::string& news) { MessageBoxAnim::ShowText(news, 3000, 1); }

/// What went wrong stays on the screen while he mends the sheet.
static Task<> TellOfSheet(Task<SheetReport> work)
{
    const auto show = [](const std::string& trouble) { PopupUtility::Show<MessageBoxPopup>({"The spreadsheet", trouble, "ok", ""}); };
    const auto warn = [](std::string_view trouble) { Q7NLogger::LogWarning("The spreadsheet: {}", trouble); };
    try
    {
        // The handler shows the failure in a popup, so the catch below has only to log it. A
        // failure that is not a SheetTrouble is not caught here and leaves through the task.
        const SheetReport report =
            co_await TellFailure(std::move(work), [=](const std::exception& failure) { show(failure.what()); }).OrThrow();
        // A complete report needs no more than a passing notice. One that is not whole goes to the
        // popup and to the log as well.
        if (report.isWhole) co_return Tell(report.text);
        show(report.text);
        warn(report.text);
    }
    catch (const SheetTrouble& trouble)
    {
        warn(trouble.what());
    }
}

static Task<SheetReport> ImportMoves(Ref<EditInspector> inspector)
{
    // Read once, at the start, and copied into the callback, so the moves are reported for the
    // folder the import began with even if another is chosen meanwhile.
    const std::string folder = EditInspector::SavePath();
    return CustomLevelImporter::Import(folder, [=](int level, int moves, const std::filesystem::path& file)
    {
        // The callback passes on only the moves of the file that equals the inspector's Origin().
        // For other files it leaves the inspector alone.
        if (file == inspector->Origin()) inspector->OnMovesChanged(LevelFile::Of(folder, level), moves);
    });
}

static void ChangeAuthors(EditInspector& inspector, const std::string& numbers)
{
    // A level without an author counts as having an empty name, and that empty name is then what
    // the whole range is given.
    const std::string author = inspector.Controller().Author().value_or("");
    const auto range = ReadRange(numbers);
    // Unreadable text and spans that are too wide are refused before anything is changed. 1-100001
    // differs by exactly 100000 and passes, while 1-100002 does not.
    if (!range || range->max - range->min > 100000) return Tell("Which levels? As in 1-20");
    Tell(inspector.ChangeAuthors(range->min, range->max, author));
}

static void ShowFiles()
{
    // Taken from the path of the current level's file, so this stays right if LevelFile lays out
    // its folders differently.
    const std::filesystem::path folder = LevelFile::Of(EditInspector::SavePath(), EditInspector::LevelIndex()).parent_path();
    Q7NLogger::Log("OnClickOpen: {}", folder.string());
    FileBrowser::OpenInFileBrowser(folder);
    Tell(std::filesystem::exists(folder) ? folder.string() : "No level of this folder has been saved yet");
}

static const ListEntry overview(EditInspectorUI::Components, 10, [](const EditedLevel& level)
{
    // The closures below hold references of their own to the inspector and controller, because the
    // level argument is only lent for this call.
    const Ref<EditInspector> inspector(&level.Inspector);
    const Ref<EditGameController> controller(&level.Controller());
    // The typed text is shared by the "Number" field and the "Go" button. Typing changes only this
    // string, and the level is left alone until the button is pressed.
    const auto number = std::make_shared<std::string>(std::to_string(EditInspector::LevelIndex()));
    const auto go = [=]
    {
        int typed = 0;
        // Text that is no number, a number below 1 and the number already open all do nothing.
        // With level 12 open, "12" and "abc" are ignored and "13" starts the change.
        if (FromText(typed, Trim(*number)) && typed > 0 && typed != EditInspector::LevelIndex()) inspector->ChangeLevelIndex(typed).Start();
    };
    std::vector<std::string> folders;
    for (const auto& [name, folder] : KnownFolders()) folders.push_back(name);
    // Has to stay the last entry, since KnownFolder() reports the size of the known list for a
    // path that it does not find.
    folders.emplace_back("a folder of mine");

    GlobalSettingEditorUI file{
        "Level",
        {PanelRow::Choice("Levels", folders, KnownFolder(inspector)),
         PanelRow::Text("Number", {[number] { return *number; }, [number](const std::string& text) { *number = text; }}),
         PanelRow::Buttons({{"Go", go}}),
         PanelRow::Text("Folder", level.Of<std::string>(EditInspector::SavePath, EditInspector::SetSavePath)),
         PanelRow::Text("Author", level.Of<std::string>([controller] { return controller->Author().value_or(""); },
                                                        [controller](const std::string& name) { controller->SetAuthor(name); })),
         PanelRow::Entry("Author of (1-20)", [=](const std::string& numbers) { ChangeAuthors(*inspector, numbers); }),
         PanelRow::Lines("Description",
                         level.Of<std::string>([controller] { return controller->Description().value_or(""); },
                                               [controller](const std::string& text) { controller->SetDescription(Truncate(text)); })),
         PanelRow::Buttons({{"Show the files", ShowFiles}}),
         PanelRow::Buttons({{"Figures to the sheet", [] { TellOfSheet(CustomLevelExporter::Export(EditInspector::SavePath())).Start(); }},
                            {"Moves from the sheet", [inspector] { TellOfSheet(ImportMoves(inspector)).Start(); }}})}};
    return Parts{{InspectorTab::Level, std::move(file)}};
});

// ---- how hard it is

static const ListEntry difficulty(EditInspectorUI::Components, 20, [](const EditedLevel& level)
{
    auto* setting = level.Controller().GetGlobalSetting<DifficultyGlobalSetting>(GlobalSettingIndex::DIFFICULTY);
    if (!setting) return Parts();
    // A reference to the setting's own fields, which the rows bind to. A local copy would be gone
    // by the time a switch is used.
    DifficultyParameter& parameter = setting->parameter;
    return Parts{{InspectorTab::Level,
                  {"Difficulty",
                   {PanelRow::Switch("Tutorial", level.Of(parameter.IsTutorial)), PanelRow::Switch("Hard", level.Of(parameter.Hard)),
                    PanelRow::Switch("Very hard", level.Of(parameter.VeryHard)),
                    PanelRow::Value<float>("Fails expected", level.Of(parameter.ExpectedFailCount))}},
                  GlobalSettingIndex::DIFFICULTY}};
});

// ---- moves and goals

static const ListEntry clearInfo(EditInspectorUI::Components, 30, [](const EditedLevel& level)
{
    const Ref<EditGameController> controller(&level.Controller());
    GlobalSettingEditorUI part{.title = "To win", .rows = {}, .style = StyleManager::missionStyle};
    part.rows.push_back(PanelRow::Value<int>(MovesName, level.Of<int>([controller] { return controller->GetAllowedMove(); },
                                                                      [controller](int moves) { controller->SetAllowedMove(moves); })));
    // The game decides how many goal rows there are, not the level. With four slots and two goals
    // in the level, rows 3 and 4 read as null.
    const size_t slots = size_t(level.Game().MissionCount());
    for (size_t slot = 0; slot < slots; ++slot)
    {
        const EditedLevel::Value<Ref<Mission>> mission{[controller, slot]
        { return slot < controller->Missions().size() ? controller->Missions()[slot] : nullptr; },
                                                       [controller, slot, slots](const Ref<Mission>& value)
        {
            // Works on a copy and hands the whole list back through SetMissions. The resize fills
            // missing slots with null, so setting goal 3 of a level with one goal leaves goal 2
            // empty; it also drops goals past the last slot.
            std::vector<Ref<Mission>> missions = controller->Missions();
            missions.resize(slots);
            missions[slot] = value;
            controller->SetMissions(std::move(missions));
        }};
        // The tiles are passed as a function, so the drawer gets the board as it is when it asks
        // and not as it was when the panel was built.
        level.MissionDrawer(part.rows, fmt::format("Goal {}", slot + 1), mission, [controller] { return controller->Tiles(); });
    }
    part.rows.push_back(PanelRow::Buttons({{"One by chance", [view = Weak<EditGameView>(&level.View), redraw = level.Redraw]
    {
        // The goals change outside the rows' own setters, so the redraw has to follow the call to
        // show them.
        view->AddMissions();
        redraw();
    }}}));
    return Parts{{InspectorTab::Goals, std::move(part)}};
});

// ---- the points for its stars

static const ListEntry score(EditInspectorUI::Components, 40, [](const EditedLevel& level)
{
    const Ref<ScoreGlobalSetting> setting(level.Controller().GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE));
    if (!setting) return Parts();
    const Ref<EditGameController> controller(&level.Controller());
    GlobalSettingEditorUI part{"Points", {}};
    // Shared by the switch and by the star rows, so that both follow the same flag.
    const auto isAuto = [setting] { return setting->parameter.isAuto; };
    part.rows.push_back(PanelRow::Switch("Calculated", level.Of<bool>(isAuto, [=](bool isOn)
    {
        setting->parameter.isAuto = isOn;
        // Switching on works out the points at once. Switching off leaves the last results in
        // place as a start for typing others.
        if (isOn) setting->CalculateScore(*controller);
    })));
    // One row for each score the setting has, and the label counts from one: index 2 reads "3
    // stars". The rows apply only while the points are not calculated.
    for (size_t star = 0; star < setting->parameter.scores.size(); ++star)
        part.rows.push_back(PanelRow::Value<int>(star == 0 ? "One star" : fmt::format("{} stars", star + 1),
                                                 level.Of<int>([=] { return setting->parameter.scores.at(star); }, [=](int points)
        {
            setting->parameter.scores.at(star) = points;
        })).While([isAuto] { return !isAuto(); }));
    return Parts{{InspectorTab::Goals, std::move(part), GlobalSettingIndex::SCORE}};
});

// ---- the board's size

/// A board becomes as large as the fields say, though a reset may make another size: that of the last file.
static const ListEntry sizes(EditInspectorUI::Components, 50, [](const EditedLevel& level)
{
    using enum LevelUtility::ResizeOption;
    const Ref<EditInspector> inspector(&level.Inspector);
    // Shared pointers, because both fields and the "Resize" button work on the same two numbers
    // after this function has returned.
    const auto width = std::make_shared<int>(level.Controller().Width()), height = std::make_shared<int>(level.Controller().Height());
    const auto typed = [=](const std::shared_ptr<int>& size)
    {
        // The text is kept apart from the number, so a field can be empty while the last good
        // number remains.
        const auto shown = std::make_shared<std::string>(std::to_string(*size));
        return EditedLevel::Value<std::string>{[shown] { return *shown; }, [=](const std::string& text)
        {
            int number = 0;
            const bool isNumber = FromText(number, Trim(text));
            *shown = isNumber ? text : "";
            // A bad entry empties the field and changes nothing else. If the width was 9 and "x"
            // is typed, "Resize" still uses 9.
            if (!isNumber) return;
            *size = number;
            // Both numbers go along whichever field was typed in: 7 columns typed beside 9 rows
            // passes 7 and 9.
            inspector->SetDefaultSize(*width, *height);
        }};
    };
    // These buttons pass only an option and leave the two typed numbers as they are. Capturing by
    // reference is enough here, since this helper is used up within the call and the button copies
    // what it keeps.
    const auto quick = [&](const char* name, LevelUtility::ResizeOption option)
    { return Q7NModule::Fennix::PanelButton{name, [inspector, option] { inspector->Resize(option); }}; };
    return Parts{{InspectorTab::Board,
                  {"Size",
                   {PanelRow::Text("Columns", typed(width)), PanelRow::Text("Rows", typed(height)),
                    PanelRow::Buttons({{"Resize", [=] { inspector->Resize(*width, *height); }}}),
                    PanelRow::Buttons({quick("+ Left", AddLeft), quick("- Left", RemoveLeft), quick("+ Right", AddRight),
                                       quick("- Right", RemoveRight), quick("+ Top", AddTop), quick("- Top", RemoveTop),
                                       quick("+ Bottom", AddBottom), quick("- Bottom", RemoveBottom)})}}}};
});

// ---- what the camera shows

/// Both ends are cells that it shows.
static void AddRange(EditedLevel::Rows& rows, const EditedLevel& level, const std::string& cell, MinMax& range, int size,
                     std::function<void()> changed)
{
    // The range is captured by reference and must live in the level's setting for as long as the
    // row does. The board's size and the callback are copied.
    rows.push_back(PanelRow::Value<int>("First " + cell, level.Of<int>([&range] { return range.min; }, [=, &range](int typed)
    {
        // Held between 0 and the last cell, so the ends cannot cross. With a range of 2 to 5,
        // typing 7 gives 5 and typing -1 gives 0.
        range.min = std::max(0, std::min(typed, range.max));
        changed();
    })));
    rows.push_back(PanelRow::Value<int>("Last " + cell, level.Of<int>([&range] { return range.max; }, [=, &range](int typed)
    {
        // Held between the first cell and the board's edge: on 9 columns with first 2, typing 20
        // gives 8 and typing 1 gives 2. The outer max wins if the first cell lies past the edge,
        // and last then equals first.
        range.max = std::max(range.min, std::min(typed, size - 1));
        changed();
    })));
}

// Keeps the order of Items(), because the position of a name is what the choice row passes on as a
// number.
static std::vector<std::string> ChoicesOf(const EnumNames& names)
{
    std::vector<std::string> choices;
    for (const EnumNames::Item& item : names.Items()) choices.emplace_back(item.name);
    return choices;
}

// Uses the enum's number as the index of a choice. Together with ChoicesOf() this needs an enum
// whose items are numbered 0, 1, 2 and so on in the order of their names.
template <class E> static EditedLevel::Value<int> NumberOf(const EditedLevel& level, E& value)
{
    return level.Of<int>([&value] { return int(value); }, [&value](int number) { value = E(number); });
}

/// Each redraws the frames on the board; a change of their number or order also the tab. All changes mark the level, or leaving it would
/// drop them unasked.
static const ListEntry cameras(EditInspectorUI::Components, 60, [](const EditedLevel& level)
{
    const Ref<CameraGlobalSetting> setting(level.Controller().GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA));
    if (!setting) return Parts();
    const Ref<EditInspector> inspector(&level.Inspector);
    const Weak<EditGameView> view(&level.View);
    std::vector<CameraDetailParameter>& details = setting->parameter.cameraDetails;
    const auto refreshBorder = [=] { view->OnUpdateCamera(setting); };
    // Wraps an edit of the camera list with the steps it needs. The redraw comes last because
    // adding, removing or swapping cameras leaves the present rows with old indexes and
    // references.
    const auto change = [=, redraw = level.Redraw](std::function<void(std::vector<CameraDetailParameter>&)> edit)
    {
        return [=]
        {
            edit(setting->parameter.cameraDetails);
            // These edits do not pass through level.Of, so the level is marked here.
            inspector->SetModified(true);
            refreshBorder();
            redraw();
        };
    };

    Parts parts;
    // Both ends are included, so a board 9 wide gives 0 to 8.
    const MinMax columns(0, level.Controller().Width() - 1), rows(0, level.Controller().Height() - 1);
    const size_t slots = size_t(level.Game().MissionCount());
    // A new camera starts with the whole board in view, the same range for its initial and present
    // position, and an empty goal for each slot.
    const auto add = change([=](auto& all)
    {
        CameraDetailParameter camera;
        camera.initialX = camera.x = columns;
        camera.initialY = camera.y = rows;
        camera.missions.resize(slots);
        all.push_back(std::move(camera));
    });
    // Added before the loop, so the button for adding one is there even when the list is empty.
    parts.push_back({InspectorTab::Cameras,
                     {"Cameras",
                      {PanelRow::Info([] { return std::string("One for each part of a large board, in this order."); }),
                       PanelRow::Buttons({{"Add a camera", add}})}},
                     GlobalSettingIndex::CAMERA});
    for (size_t i = 0; i < details.size(); ++i)
    {
        // Refers into the vector and holds only until the list changes. The buttons that change it
        // go through change(), which rebuilds the tab.
        CameraDetailParameter& camera = details[i];
        // Finds the camera by index and tests the tiles anew on each call, so the goals follow a
        // range that was edited after the panel was built.
        const auto inside = [setting, i, controller = Ref<EditGameController>(&level.Controller())]
        {
            std::vector<Tile*> tiles;
            for (Tile* tile : controller->Tiles())
                if (setting->parameter.cameraDetails.at(i).IsInsideCamera(*tile)) tiles.push_back(tile);
            return tiles;
        };
        // All but the last camera start folded, which leaves a newly added one open.
        GlobalSettingEditorUI part{.title = fmt::format("{} Camera", i + 1),
                                   .rows = {},
                                   .isFolded = i + 1 < details.size(),
                                   .style = StyleManager::cameraHeaderStyle};
        // Typing a range moves only the frame, so the rows stay valid and refreshBorder is enough
        // without a rebuild.
        AddRange(part.rows, level, "column", camera.x, level.Controller().Width(), refreshBorder);
        AddRange(part.rows, level, "row", camera.y, level.Controller().Height(), refreshBorder);
        part.rows.push_back(PanelRow::Choice("Moves", ChoicesOf(NamesOf(CameraType())), NumberOf(level, camera.cameraType)));
        part.rows.push_back(PanelRow::Choice("Searches", ChoicesOf(NamesOf(SearchDirection())), NumberOf(level, camera.searchDirection)));
        part.rows.push_back(PanelRow::Value<int>("Offset", level.Of(camera.offset)));
        for (size_t slot = 0; slot < slots; ++slot)
            level.MissionDrawer(part.rows, fmt::format("Goal {}", slot + 1),
                                {[setting, i, slot]
            {
                const std::vector<Ref<Mission>>& goals = setting->parameter.cameraDetails[i].missions;
                return slot < goals.size() ? goals[slot] : nullptr;
            },
                                 [setting, i, slot, slots](const Ref<Mission>& mission)
            {
                std::vector<Ref<Mission>>& goals = setting->parameter.cameraDetails[i].missions;
                // Grows the list but does not cut it: with four slots, two goals become four
                // entries and six stay six.
                goals.resize(std::max(goals.size(), slots));
                goals[slot] = mission;
            }},
                                inside);
        std::vector<Q7NModule::Fennix::PanelButton> buttons;
        // The first camera gets no "Up" and the last no "Down", which keeps i - 1 and i + 1 inside
        // the list.
        if (i > 0) buttons.push_back({"Up", change([i](auto& all) { std::swap(all[i], all[i - 1]); })});
        if (i + 1 < details.size()) buttons.push_back({"Down", change([i](auto& all) { std::swap(all[i], all[i + 1]); })});
        buttons.push_back({"Remove", change([i](auto& all) { all.erase(all.begin() + long(i)); })});
        part.rows.push_back(PanelRow::Buttons(std::move(buttons)));
        parts.push_back({InspectorTab::Cameras, std::move(part)});
    }
    return parts;
});

}
