// While a tester records, each level that he plays becomes a row of a sheet.
#include "engine/core/DateTime.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/device/Phone.h"
#include "game/boosters/BoosterHelper.h"
#include "game/levels/LevelKind.h"
#include "game/levels/LevelRecords.h"
#include "game/lobby/CheatElements.h"
#include "match3/model/GlobalSettings.h"
#include "match3/play/Mission.h"
#include "match3/play/PlayGameController.h"
#include "tools/authoring/LevelSheet.h"
#include "tools/makers/SheetWriter.h"
#include "ui_framework/makers/FennixManager.h"

#include <fmt/ranges.h>

using namespace Custom;
using Q7NModule::Fennix::FennixManager, Q7NModule::Fennix::PanelTab;

namespace
{

const auto autoRun = PanelValue<bool>::Stored("PlayRecord_AutoRun");
const auto sheetName = PanelValue<std::string>::Stored("PlayRecord_SheetName");
// The one record of whether a recording runs: null means that it does not. The tab, the automatic
// start and the end of a level all go by it.
Ref<SheetWriter>& Writer()
{
    [[clang::no_destroy]] static Ref<SheetWriter> writer; // while recording is on
    return writer;
}

std::string SheetName()
{
    // The default name holds the day, so without a stored name a start on another day gets another
    // sheet.
    const std::string stored = sheetName.get();
    return stored.empty() ? fmt::format("MarzipanMeadow:{}", DateTime::Now().ToString("yyyy-MM-dd")) : stored;
}

/// As it stands in the tab: at first the stored one, or the default.
std::string& NameInField()
{
    // Filled at the first call and not read from the store again. Later changes come through
    // SheetField, which writes both.
    [[clang::no_destroy]] static std::string name = SheetName();
    return name;
}

void StartRecord(const std::string& name) // without a name, nothing is written
{
    // Replaces the former writer, if there is one. The titles have to keep the order of the values
    // that the end of a level adds: there are 13 titles and 12 values, and the last column, for
    // feedback, gets nothing from here.
    Writer() = New<SheetWriter>(PlayRecordHander::SheetId(), name,
                                SheetWriter::Row{"앱 버전", "레벨번호", "플레이타임", "별개수", "재시도", "예상실패횟수", "기존 무브",
                                                 "사용한 무브", "무브수 차이", "실패시 남은 미션수", "다이나믹디피컬티", "사용한 아이템",
                                                 "피드백"});
    Writer()->Open();
}

/// Once, as soon as it is known that he is a tester: who stops it later has stopped it.
const AtStart startsByItself(StartStage::BeforeSplash, []
{
    Vorteq::Profile::OnCompleteSetUserLv.Add([]
    {
        static bool hasStarted = false;
        // The exchange stands last, so a call that fails one of the other tests does not use up
        // the one start.
        if (!autoRun.get() || !Define::IsTesting() || std::exchange(hasStarted, true)) return;
        if (sheetName.get().empty())
            Q7NLogger::LogWarning("저장된 SheetName이 없어서 DefaultSheetName으로 실행됩니다. 시트가 계속 생기면 이곳을 체크해주세요.");
        StartRecord(SheetName());
    });
});

PanelValue<bool> AutoRun()
{
    return {autoRun.get, [](bool isOn)
    {
        autoRun.set(isOn);
        // Switching it on also starts a recording now, unless one runs or the name is empty.
        // Switching it off leaves a running one alone.
        if (isOn && !Writer() && !NameInField().empty()) StartRecord(NameInField());
    }};
}

PanelValue<std::string> SheetField()
{
    return {[] { return NameInField(); }, [](const std::string& name)
    {
        // The first is for a start in this run, the second for the runs to come. An emptied field
        // stores an empty name, and the next run takes the default again.
        NameInField() = name;
        sheetName.set(name);
    }};
}

PanelValue<std::string> Spreadsheet()
{
    return {PlayRecordHander::SheetId, [](const std::string& id)
    {
        // Blank text is dropped and the former id stays.
        if (!IsBlank(id)) PlayRecordHander::SetSheetId(id);
    }};
}

const ListEntry playRecordTab(FennixManager::Tabs, 60, []
{
    return PanelTab{"PlayRecord", []
    {
        // Asked anew whenever a row needs it, so the rows follow the start and stop of a
        // recording. The spreadsheet and sheet name belong to the time before it, as StartRecord
        // hands both to the writer once.
        const auto isOn = [] { return bool(Writer()); };
        return std::vector{
            PanelRow::Info([=] { return isOn() ? "Each level that you play becomes a row." : "Nothing is recorded."; }),
            PanelRow::Text("Spreadsheet", Spreadsheet()).While([=] { return !isOn(); }),
            PanelRow::Text("Sheet", SheetField()).While([=] { return !isOn(); }),
            PanelRow::Switch("At each start", AutoRun()),
            PanelRow::Buttons({{"Start", [] { StartRecord(NameInField()); }}}).While([=] { return !isOn(); }),
            PanelRow::Buttons({{"Stop", [] { Writer() = nullptr; }}}).While(isOn),
        };
    }};
});

// ---- the level at hand

struct PlayedLevel
{
    // -1 is the index of no level, so the first one played is not taken for a retry.
    int index = -1, retries = 0;
    double begun = 0;
    std::vector<std::pair<std::string, int>> usedItems; // in the order of their first use
} level;

const ListEntry begins(LevelRecords::Started, 900, [](const PlayPageParam& param, PlayGameController&)
{
    // The former index is compared with the new one: playing 12, 12, 12, 13 gives 0, 1, 2, 0
    // retries. This runs whether or not a recording is on, so one that is started late still has
    // the right count.
    const int former = std::exchange(level.index, param.oneBasedLevelIndex);
    level.retries = former == level.index ? level.retries + 1 : 0;
    level.begun = Frame.Time;
    level.usedItems.clear();
});

void RecordUseItem(std::string_view itemId)
{
    // Compared as views, so no string is made for the search. A new item goes to the end, which
    // keeps the order of first use.
    const auto known = std::ranges::find(level.usedItems, itemId, [](const auto& used) { return std::string_view(used.first); });
    if (known == level.usedItems.end()) level.usedItems.emplace_back(itemId, 1);
    else ++known->second;
}

/// The highest star that the score reaches, even where a lower one asks for more.
int StarCount(const IPlayGameController& controller)
{
    ScoreGlobalSetting* setting = controller.GetGlobalSetting<ScoreGlobalSetting>(GlobalSettingIndex::SCORE);
    // Three scores are needed, as the walk below begins at the third. Without them the level
    // counts as having no stars.
    if (!setting || setting->GetParameter().scores.size() != 3) return 0;
    // Goes down from the top until a score is reached. With 1000, 2000 and 3000, a score of 2500
    // misses the third and reaches the second, which gives 2; 900 misses them all and gives 0.
    int stars = 3;
    while (stars > 0 && controller.Score() < setting->GetParameter().scores[size_t(stars - 1)]) --stars;
    return stars;
}

std::string LeftMissions(const IPlayGameController& controller)
{
    // Finished missions and null ones are left out, so a level that was won with nothing remaining
    // gives an empty cell.
    std::vector<std::string> left;
    for (const Ref<Mission>& mission : controller.Missions())
        if (const int count = mission ? mission->GetRemainCount(controller) : 0; count > 0)
            left.push_back(fmt::format("{}:{}", NameOf(mission->MissionEntity()->Index()), count));
    return fmt::format("{}", fmt::join(left, ","));
}

std::string UsedItems()
{
    std::vector<std::string> items;
    // The count is written from the second use on: a used once and b used twice give "a, b:2".
    for (const auto& [item, count] : level.usedItems) items.push_back(count > 1 ? fmt::format("{}:{}", item, count) : item);
    return fmt::format("{}", fmt::join(items, ", "));
}

const ListEntry ends(LevelRecords::PlayedOut, 900, [](const GameEndResult& result, PlayGameController& controller)
{
    // Levels that are not of the map leave no row, though they too have set the index and the
    // retries above.
    if (!Writer() || !LevelKind::Of(result.playPageParam->LevelPlayMode).isOfTheMap) return;
    // With 25 moves at first and 4 remaining, 21 are used and the difference column shows 4.
    const int initialMoves = controller.InitialAllowedMove(), usedMoves = initialMoves - result.remainMove;
    Writer()->Add({Phone::Get().AppVersion(), std::to_string(level.index), fmt::format("{:.2f}", Frame.Time - level.begun),
                   std::to_string(StarCount(controller)), std::to_string(level.retries),
                   fmt::format("{:.1f}", controller.GetExpectedFailCount()), std::to_string(initialMoves), std::to_string(usedMoves),
                   std::to_string(initialMoves - usedMoves), LeftMissions(controller),
                   std::to_string(controller.CurrentDynamicDifficulty().Value()), UsedItems()});
});

// Items are counted from the start of the program, also without a recording; the start of the next
// level clears them.
const AtStart countsItems(StartStage::BeforeSplash, [] { BoosterHelper::OnConsumeBoosterItem.Add(RecordUseItem); });

}
