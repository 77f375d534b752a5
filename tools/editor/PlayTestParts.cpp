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
    // The order matters: the folder is worked out from the postfix, which has to be that of the
    // new set by then.
    DataSetManager::ChangeToNextDataSet(false);
    inspector.ChangeFolder(LevelFile::FolderOf(DataSetManager::GetPostfix(), LevelDownloadHelper::NormalEventName)).Start();
}

/// The first choice is whom the level recommends.
static PanelRow WhoComesAlong()
{
    const auto nameOf = [](CharacterIndex character)
    { return Localized(CharacterBoosterTypeConvertExtension::GetCharacterName(character)); };
    // A name's place in this list is its number in the choice below, so the characters have to
    // follow in the order of their indices, from 0 and without a gap.
    std::vector<std::string> companions{"the best one"};
    for (const auto& [character, level] : CharacterBoosterData::UnlockLevelByIndex())
        companions.push_back(nameOf(CharacterIndex(character)));
    // 0 stands for the recommended one, and a character's index is shifted by one to make room for
    // it: index 2 is shown as choice 3, and choice 3 selects index 2 again.
    const PanelValue<int> companion{[]
    { return EditPage::UseRecommendCharacter ? 0 : CharacterBoosterHelper::SelectedBoosterIndex().Value + 1; }, [nameOf](int choice)
    {
        EditPage::UseRecommendCharacter = choice == 0;
        // The booster selected before is left as it is; the flag alone makes the panel show 0.
        if (choice == 0) return;
        const CharacterIndex character(choice - 1);
        CharacterBoosterHelper::SelectBooster(character);
        MessageBoxAnim::ShowText(
            fmt::format("Character Changed: {}({})", nameOf(character), CharacterBoosterTypeConvertExtension::ToColorString(character)),
            1000, 1);
    }};
    return PanelRow::Choice("Who comes along", companions, companion);
}

static const ListEntry playTest(EditInspectorUI::Components, 25, [](const EditedLevel& level)
{
    const PanelValue<bool> withoutLessons{[] { return PlayerInfo::AlwaysDisableTutorial(); },
                                          [](bool isOn) { PlayerInfo::AlwaysDisableTutorial = isOn; }};
    // The button may outlive this call, so it takes a weak handle to the inspector and not the
    // reference to the level.
    return std::vector{EditInspectorUI::Part{
        InspectorTab::Level,
        {"Play tests",
         {WhoComesAlong(), PanelRow::Switch("Without lessons", withoutLessons),
          PanelRow::Info([] { return "DataSet:" + DataSetManager::GetPostfix(); }),
          PanelRow::Buttons({{"Next set", [inspector = Weak<EditInspector>(&level.Inspector)] { ShowNextSet(*inspector); }}})}}}};
});

}
