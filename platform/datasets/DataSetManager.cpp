/*
 * Picks the data set that a player plays and tells the profile and the listeners which it is. The
 * table of sets is parsed at the first use and then stays as it is. CalculateDataSet draws one set
 * by weight, and GetPostfix lets a choice by hand or the rule for updates replace it. Changes go
 * through SetDataSet, which holds the set in memory, while the manual choice and the last set are
 * kept in the store. GetPostfix has to read the last set before CurrentSet overwrites it.
 */
#include "platform/datasets/DataSetManager.h"

#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/UserUniqueIndex.h"
#include "platform/core/Profile.h"

namespace Q7NModule::DataSetManager
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger, Vorteq::Profile;

static constexpr std::string_view lastSetKey = "LastDataSet";

// Before the first logs are sent: each names the set.
static const AtStart drawsTheSet(StartStage::AfterFirstScene, DataSetManager::InitDataSet, -1);

// ---- the file

std::string DataSetManager::LoadJson()
{
    if (const Ref<TextAsset> file = Resources::Load<TextAsset>("datasetmanager")) return file->text;
    Q7NLogger::LogError("{} 파일이 없습니다.", FilePath);
    // The default goes out as JSON so that LoadDataSetHandler parses it just as it would the file.
    return WriteJson(ToJson(GetDefault()), 2);
}

DataSetHandler DataSetManager::LoadDataSetHandler()
{
    const std::string text = LoadJson();
    try
    {
        DataSetHandler handler;
        FromJson(handler, ParseJson(text));
        // With no master set or two of them the whole file gives way to the default. Later code
        // counts on finding this set: it is the fallback of the draw and of the rule for updates.
        if (std::ranges::count(handler.dataSets, MasterSetName, &DataSet::postfix) != 1)
            throw std::invalid_argument("there must be exactly one master set");
        if (!std::exchange(std::ranges::find(handler.dataSets, MasterSetName, &DataSet::postfix)->isLevelSet, true))
            Q7NLogger::LogError("MASTER세트는 반드시 레벨세트여야합니다! 강제로 레벨세트로 전환합니다.");
        return handler;
    }
    catch (const std::exception& error)
    {
        Q7NLogger::LogError("{0}을 json으로 파싱하는 데 문제가 발생했습니다.\n{1}", text, error.what());
        return GetDefault();
    }
}

const DataSetHandler& DataSetManager::Handler()
{
    // References from Sets and pointers from Find stay valid because this object is built once and
    // never changes.
    static const DataSetHandler handler = LoadDataSetHandler();
    return handler;
}

std::vector<std::string> DataSetManager::Postfixes()
{
    std::vector<std::string> postfixes;
    for (const DataSet& set : Sets()) postfixes.push_back(set.postfix);
    return postfixes;
}

const DataSet* DataSetManager::Find(std::string_view postfix)
{
    const auto found = std::ranges::find(Sets(), postfix, &DataSet::postfix);
    return found == Sets().end() ? nullptr : &*found;
}

// ---- the choice

void DataSetManager::CalculateDataSet()
{
    int total = 0;
    for (const DataSet& set : Sets()) total += set.portion;
    // Without any weight there is nothing to draw from, so the master set is taken.
    if (total <= 0) return SetDataSet(MasterSetName);
    // With portions 70 and 30 the total is 100. Index 75 leaves 5 after the first set and -25
    // after the second, so the second is chosen. A set of portion 0 is never drawn.
    int index = Utility::UserUniqueIndex::GetUniqueIndex(total);
    for (const DataSet& set : Sets())
        if ((index -= set.portion) < 0) return SetDataSet(set);
}

const DataSet& DataSetManager::CurrentSet()
{
    if (!currentSet) CalculateDataSet();
    SetLastDataSet(currentSet.value().postfix);
    return *currentSet;
}

std::string DataSetManager::GetPostfix()
{
    const std::string last = LastDataSet(); // which CurrentSet replaces
    const std::string current = CurrentSet().postfix, manual = ManualPostfix();
    std::string wanted = current;
    // A known manual choice comes first. The rule for updates is for old players without one: if
    // the last set was "B" and the draw says "A", MaintainDataSet gives "B" while the table still
    // has it, else the master set.
    if (Find(manual)) wanted = manual;
    else if (!manual.empty()) SetManualPostfix("");
    else if (IsOldPlayer() && Handler().updateOption != UpdateOption::ShuffleAll)
        wanted = Handler().updateOption == UpdateOption::MaintainDataSet && Find(last) ? last : MasterSetName;
    if (wanted != current) SetDataSet(wanted); // many ask, and listeners hear only of another set
    // Asking again stores the set now in force as the last one. Otherwise the drawn set, stored
    // above, would be the one maintained at the next start.
    return CurrentSet().postfix;
}

void DataSetManager::SetDataSet(const DataSet& set)
{
    currentSet = set;
    // The prefix changes before the event, so listeners already find the new one.
    Profile::SetPrefix("." + set.postfix);
    OnDataSetChanged(*currentSet);
}

void DataSetManager::SetDataSet(std::string_view postfix)
{
    if (const DataSet* const set = Find(postfix)) SetDataSet(*set);
}

std::string DataSetManager::ManualPostfix() { return Store::Main().GetString(ManualSetKey); }

void DataSetManager::SetManualPostfix(std::string_view postfix)
{
    const bool isBlank = IsBlank(postfix), isKnown = !isBlank && Find(postfix);
    if (!isBlank && !isKnown) Q7NLogger::Log("{} 세트는 데이터세트들에 없습니다! 포스트픽스를 초기화합니다.", postfix);
    Store::Main().SetString(ManualSetKey, isKnown ? postfix : "");
}

void DataSetManager::ChangeToNextDataSet(bool onlyLevelSet)
{
    const std::vector<DataSet>& sets = Sets();
    auto place = size_t(std::ranges::find(sets, CurrentSet().postfix, &DataSet::postfix) - sets.begin());
    // At least one step is taken, and the end wraps round: of three sets, place 2 leads to 3 % 3 =
    // 0.
    do place = (place + 1) % sets.size();
    while (onlyLevelSet && !sets[place].isLevelSet); // the master set is one
    // Stored before the event is raised: a listener that asks GetPostfix could otherwise bring
    // back the earlier manual choice.
    SetManualPostfix(sets[place].postfix);
    SetDataSet(sets[place]);
}

std::string DataSetManager::LastDataSet() { return Store::Main().GetString(lastSetKey, MasterSetName); }
void DataSetManager::SetLastDataSet(std::string_view postfix) { Store::Main().SetString(lastSetKey, postfix); }
bool DataSetManager::IsOldPlayer() { return Profile::CurrentVersion() != Profile::InstallVersion(); }

}
