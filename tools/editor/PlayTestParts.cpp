// How a level is played from the editor.
#include "foundation/utility/CollectionExtension.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/datasets/DataSetManager.h"
#include "tools/editor/EditInspectorUI.h"
#include "tools/editor/EditPage.h"
#include "tools/editor/LevelFile.h"

namespace Custom
{

using Q7NModule::DataSetManager::DataSetManager;
using Q7NModule::Fennix::PanelRow, Q7NModule::Fennix::PanelValue;

static void ShowNextSet(EditInspector& inspector)
{
    DataSetManager::ChangeToNextDataSet(false);
    inspector.ChangeFolder(LevelFile::FolderOf(DataSetManager::GetPostfix(), LevelDownloadHelper::NormalEventName)).Start();
}

/// The first choice is whom the level recommends.
static PanelValue<int> Companion()
{
    return {[] { return EditPage::UseRecommendCharacter ? 0 : CharacterBoosterHelper::SelectedBoosterIndex().Value + 1; }, [](int choice)
    {
        EditPage::UseRecommendCharacter = choice == 0;
        if (choice == 0) return;
        const CharacterIndex character(choice - 1);
        CharacterBoosterHelper::SelectBooster(character);
        MessageBoxAnim::ShowText(fmt::format("Character Changed: {}({})", CharacterBoosterTypeConvertExtension::GetCharacterName(character),
                                             CharacterBoosterTypeConvertExtension::ToColorString(character)),
                                 1000, 1);
    }};
}

static const ListEntry playTest(EditInspectorUI::Components, 900, [](const EditedLevel& level)
{
    const PanelValue<bool> withoutLessons{[] { return PlayerInfo::AlwaysDisableTutorial(); },
                                          [](bool isOn) { PlayerInfo::AlwaysDisableTutorial = isOn; }};
    std::vector<std::string> companions{"Recommended"};
    for (int i = 0; i < 5; ++i) companions.push_back(CharacterBoosterTypeConvertExtension::ToColorString(CharacterIndex(i)));
    return std::vector{EditInspectorUI::Part{
        InspectorTab::Level,
        {"Play test",
         {PanelRow::Info([] { return "DataSet:" + DataSetManager::GetPostfix(); }),
          PanelRow::Buttons({{"Next set", [inspector = Weak<EditInspector>(&level.Inspector)] { ShowNextSet(*inspector); }}}),
          PanelRow::Switch("Without lessons", withoutLessons), PanelRow::Choice("Who comes along", std::move(companions), Companion())}}}};
});

}
