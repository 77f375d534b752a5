#include "game/boosters/characters/CharacterBoosterData.h"

#include "engine/resources/Resources.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/Director.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/rules/definition/CustomColorIndex.h"

using namespace Custom;

static const ListEntry loadsRecommendations(Director::BeforePlatform, Director::Early::CharacterBoosters,
                                            CharacterBoosterData::PreLoadAsync);

// ---- names and colours

static constexpr ColorIndex characterColors[] = {CustomColorIndex::RED, CustomColorIndex::YELLOW, CustomColorIndex::BLUE,
                                                 CustomColorIndex::GREEN};

ColorIndex CharacterBoosterTypeConvertExtension::ToColorIndex(CharacterIndex index)
{
    return size_t(index.Value) < std::size(characterColors) ? characterColors[index.Value] : ColorIndex::RANDOM;
}

int CharacterBoosterTypeConvertExtension::ToBoosterIndex(ColorIndex color)
{
    const auto found = std::ranges::find(characterColors, color);
    return found == std::end(characterColors) ? -1 : int(found - characterColors);
}

std::string CharacterBoosterTypeConvertExtension::ToColorString(CharacterIndex index)
{
    static constexpr const char* colors[] = {"Red", "Yellow", "Blue", "Green"};
    if (index.Value == -1) return "None";
    return size_t(index.Value) < std::size(colors) ? colors[index.Value] : std::to_string(index.Value);
}

std::string CharacterBoosterTypeConvertExtension::GetCharacterName(CharacterIndex index)
{
    static constexpr const char* names[] = {"Duvav", "Vavoz", "Vavodu", "Zoduv", "Master"};
    return size_t(index.Value) < std::size(names) ? names[index.Value] : ToColorString(index);
}

std::string_view CharacterBoosterTypeConvertExtension::GetFigureName(CharacterIndex index)
{
    static constexpr std::string_view figures[] = {"MarshmallowRed", "MarshmallowYellow", "MarshmallowBlue", "MarshmallowGreen",
                                                   "MarshmallowRainbow"};
    return figures[size_t(index.Value) < std::size(figures) ? index.Value : 0];
}

// ---- the size of a gauge

CharacterBoosterSetting::CharacterBoosterSetting()
{
    countByMove[minMove] = 18;
    for (int moves = minMove + 1; moves <= maxMove; ++moves) countByMove[moves] = moves - 1;
}

int CharacterBoosterSetting::BaseCount(int moves) const
{
    if (countByMove.empty()) return defaultCount;
    const auto found = countByMove.find(std::clamp(moves, countByMove.begin()->first, countByMove.rbegin()->first));
    return found == countByMove.end() ? defaultCount : found->second;
}

template <class T> static T ReadCharacterAsset(Ptr<TextAsset> asset)
{
    T value;
    if (asset) FromJson(value, ParseJson(asset->text));
    return value;
}

const CharacterBoosterSetting& CharacterBoosterData::DefaultSetting()
{
    [[clang::no_destroy]] static const CharacterBoosterSetting defaultSetting =
        Guard([] { return ReadCharacterAsset<CharacterBoosterSetting>(Resources::Load<TextAsset>("CharacterBoosterSetting")); });
    return defaultSetting;
}

float CharacterBoosterData::GetMultiplier(CharacterIndex index)
{
    const CharacterBoosterSetting& setting = DefaultSetting();
    if (index == CustomCharacterBoosterIndex::Red) return setting.moveMultipleRed;
    if (index == CustomCharacterBoosterIndex::Blue) return setting.moveMultipleBlue;
    if (index == CustomCharacterBoosterIndex::Yellow) return setting.moveMultipleYellow;
    if (index == CustomCharacterBoosterIndex::Green) return setting.moveMultipleGreen;
    return index == CustomCharacterBoosterIndex::Rainbow ? setting.moveMultipleRainbow : 1;
}

// ---- recommendations

static constexpr const char* RecommendAssetName = "CharacterBoosterRecommendData";

Task<> CharacterBoosterData::PreLoadAsync()
{
    if (recommendData) co_return;
    const Ref<TextAsset> asset = co_await Resources::LoadAsync<TextAsset>(RecommendAssetName);
    ReportFailure("CharacterBoosterRecommendData.PreLoadAsync",
                  [&] { recommendData = ReadCharacterAsset<CharacterBoosterRecommendData>(asset); }, [](const std::exception& failure)
    { return ShortName(typeid(failure)) + "Fail to PreLoad CharacterBoosterRecommendData"; });
}

const CharacterBoosterRecommendData& CharacterBoosterData::RecommendData()
{
    if (!recommendData)
        recommendData =
            Guard([] { return ReadCharacterAsset<CharacterBoosterRecommendData>(Resources::Load<TextAsset>(RecommendAssetName)); });
    return *recommendData;
}

const CharacterBoosterRecommendData::Levels* CharacterBoosterData::GetRecommendData(const std::string& key)
{
    return RecommendData().recommendData.Find(key);
}

// ---- in the player's store

static constexpr std::string_view MasterClearCountKey = "CharacterBoosterData_MasterClearCount";

std::string CharacterBoosterData::GetUnlockTutorialKey(CharacterIndex index)
{
    return fmt::format("SHOWN_CHARACTER_BOOSTER_UNLOCK_TUTORIAL_{0}", index.Value);
}

bool CharacterBoosterData::HasShownUnlockTutorial(CharacterIndex index) { return PlayerPrefsHelper::GetBool(GetUnlockTutorialKey(index)); }

void CharacterBoosterData::SetUnlockTutorialShown(CharacterIndex index, bool isShown)
{
    PlayerPrefsHelper::SetBool(GetUnlockTutorialKey(index), isShown);
}

int CharacterBoosterData::MasterClearCount() { return PlayerPrefsHelper::GetInt(MasterClearCountKey); }
void CharacterBoosterData::SetMasterClearCount(int value) { PlayerPrefsHelper::SetInt(MasterClearCountKey, value); }
