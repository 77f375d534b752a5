/*
 * Keeps copies of templates, or of given nodes, in pools by name, hands them out, takes them back
 * and destroys idle ones. A request passes from Pool to PoolManager, where CheckPrefab finds or
 * makes the pool and HandOut takes a prepared copy or makes a new one. Abandon switches a copy off
 * and queues it; OnLateUpdate then moves it under the manager's node and marks it prepared, so
 * HandOut can take it again. Recycler::State carries this cycle, and listeners on the subject,
 * such as the recorder, hear of its steps.
 */
#include "ui_framework/pools/Pool.h"

#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "foundation/config/Configuration.h"
#include "ui_framework/pools/PoolRecorder.h"

namespace Q7NModule::VQPool
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger;

REGISTER(PoolManager)
REGISTER(Recycler)

// ---- the copy

bool Recycler::IsRecyclable() const { return !GetNode().IsActive(); }
void Recycler::Release() { GetNode().SetActive(false); }
void Recycler::Reset() { GetNode().SetActive(true); }

// ---- the manager

static char Lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

// FNV-1a over the bytes in lower case. Names that Same takes as equal must hash alike, or the map
// would miss them: "Spark" and "SPARK" both run through the bytes of "spark".
size_t PoolManager::Hash::operator()(std::string_view name) const
{
    size_t hash = 14695981039346656037u;
    for (const char c : name) hash = (hash ^ uint8_t(Lower(c))) * 1099511628211u;
    return hash;
}

bool PoolManager::Same::operator()(std::string_view a, std::string_view b) const { return std::ranges::equal(a, b, {}, Lower, Lower); }

const PoolSetting& PoolManager::Setting()
{
    static const PoolSetting empty;
    const Ptr<PoolSetting> setting = PoolSetting::Instance();
    Debugger::Assert(bool(setting), "풀 세팅 에셋이 없습니다. Q7NModule/VQPool/ObjectPool Settings 메뉴로 생성해주세요.");
    return setting ? *setting : empty;
}

void PoolManager::Init()
{
    // Given nodes are kept under an inactive parent, out of play. It must exist before
    // RegisterPool, which copies into it.
    molds = Node::Create("Molds", GetNode());
    molds->SetActive(false);
    for (const std::string& prefab : Setting().prefabs) CheckPrefab(prefab);
    if (ConfigurationSystem::Configuration::Get<bool>(Pool::RecordModeToDeviceKey, false)) ApplyRecordMode();
}

void PoolManager::ApplyRecordMode()
{
    const bool isSimple = ConfigurationSystem::Configuration::Get<bool>(Pool::RecordSimpleModeKey, false);
    recorder = isSimple ? Ref<IPoolRecorder>(New<PoolSimpleRecorder>()) : Ref<IPoolRecorder>(New<PoolRecorder>());
    subject.SubscribeSubjects(*recorder);
}

// ---- pools

PoolManager::PoolInfo* PoolManager::GetPool(std::string_view itemName) const
{
    const auto found = poolInfos.find(itemName);
    return found == poolInfos.end() ? nullptr : found->second;
}

// pools owns the PoolInfo and poolInfos only points at it, so the two must change together.
// Callers check Contains first: a second pool of one name would take the map entry while the first
// stayed in pools.
PoolManager::PoolInfo& PoolManager::AddPool(std::string itemName, Ref<Template> prefab, Ref<Node> mold)
{
    const Ref<PoolInfo> pool = New<PoolInfo>();
    pool->itemName = std::move(itemName);
    pool->prefab = std::move(prefab);
    pool->mold = std::move(mold);
    pools.push_back(pool);
    poolInfos[pool->itemName] = pool.Get();
    return *pool;
}

bool PoolManager::CheckPrefab(Ptr<Template> prefab, std::string_view itemName)
{
    if (Contains(itemName)) return true;
    Debugger::Assert(bool(prefab), fmt::format("{} is not located", itemName));
    if (!prefab) return false;
    // Make uses the Recycler of a new copy without a null check, so a template that lacks one must
    // not get a pool.
    const bool isPoolable = prefab->Prototype().Get<Recycler>();
    Debugger::Assert(isPoolable, fmt::format("{} has not 'VQRecycler'", itemName));
    if (isPoolable) AddPool(std::string(itemName), prefab, nullptr);
    return isPoolable;
}

/// The name as its template spells it; the same where there is none.
std::string_view PoolManager::TemplateName(std::string_view itemName)
{
    if (Template::Exists(itemName)) return itemName;
    const auto found = std::ranges::find_if(Template::All(), [&](const auto& known) { return Same()(known.first, itemName); });
    return found == Template::All().end() ? itemName : found->first;
}

bool PoolManager::CheckPrefab(std::string_view itemName)
{
    if (Contains(itemName)) return true;
    itemName = TemplateName(itemName);
    Ref<Template> prefab;
    // With a prefabPath of "Items", the name "Spark" is tried as "Items/Spark" and then as plain
    // "Spark"; the pool gets the plain name either way.
    if (const std::string& folder = Setting().prefabPath; !folder.empty()) prefab = Template::Named(fmt::format("{}/{}", folder, itemName));
    return CheckPrefab(prefab ? prefab : Template::Named(itemName), itemName);
}

Task<bool> PoolManager::CheckPrefabAsync(std::string itemName)
{
    if (Contains(itemName)) co_return true;
    const auto found = loading.find(itemName);
    // The task is copied out of the map because LoadPrefab erases its entry while this caller
    // still waits. If the shared load fails, CheckPrefab also looks outside the folder of the
    // settings.
    if (found != loading.end()) co_return co_await Task(found->second) || CheckPrefab(itemName); // one load serves all who ask for it
    const Task<bool> load = LoadPrefab(itemName);
    // A load that is done by now has already erased its entry; adding it here would leave a stale
    // one for later callers to find.
    if (!load.IsDone()) loading.emplace(itemName, load);
    co_return co_await load;
}

/// From the folder of the settings alone, when they name one.
Task<bool> PoolManager::LoadPrefab(std::string itemName)
{
    const std::string name(TemplateName(itemName)), folder = Setting().prefabPath, path = folder.empty() ? name : folder + "/" + name;
    const Ref<Template> loaded = co_await Template::NamedAsync(path);
    // Erased on failure too, so a later request starts a new load. The keys here keep their case:
    // "spark" and "Spark" may load side by side, and the later one finds the pool already made.
    loading.erase(itemName);
    if (loaded) co_return CheckPrefab(loaded, name);
    Debugger::Assert(false, path + " is not located");
    co_return false;
}

bool PoolManager::RegisterPool(const std::string& poolName, Ptr<Node> mold)
{
    if (Contains(poolName))
    {
        Debugger::Verbose("The object {} is Already registered.", poolName);
        return false;
    }
    Debugger::Assert(bool(mold), "Error : Registered prefab must NOT be null!!");
    if (!mold) return false;
    // Added before the copy is made, so the mold and the copies made from it carry a Recycler too.
    mold->GetOrAdd<Recycler>();
    AddPool(poolName, nullptr, mold->Copy(molds)); // the scene of the given one may end before the pool
    return true;
}

bool PoolManager::UnregisterPool(std::string_view poolName, bool withoutWarmUpInfo)
{
    PoolInfo* const pool = GetPool(poolName);
    if (!pool)
    {
        Debugger::Verbose("The object {} is Already unregistered.", poolName);
        return false;
    }
    // Idle copies may be destroyed even when this returns false. Copies that are in use, queued or
    // kept for the warm-up hold the pool and its mold.
    if (!ClearPooledObjects(*pool, withoutWarmUpInfo)) return false;
    if (pool->mold) pool->mold->Destroy();
    // The map entry goes first, as its key is read from the pool, which the next line may free.
    poolInfos.erase(pool->itemName);
    std::erase_if(pools, [&](const Ref<PoolInfo>& one) { return one.Get() == pool; });
    return true;
}

// ---- taking

Recycler& PoolManager::Make(PoolInfo& pool, std::string_view itemName, Ptr<Node> parent)
{
    const Ref<Node> copy = pool.prefab ? pool.prefab->Make(parent) : pool.mold->Copy(parent);
    Recycler& made = *copy->Get<Recycler>();
    made.itemName = itemName;
    pool.pooledObjects.emplace_back(&made);
    return made;
}

Ptr<Node> PoolManager::GetItem(std::string_view itemName, Ptr<Node> parent)
{
    if (CheckPrefab(itemName)) return HandOut(*GetPool(itemName), itemName, parent);
    Debugger::Assert(false, fmt::format("Can't find item - {}", itemName));
    return nullptr;
}

Task<Ref<Node>> PoolManager::GetItemAsync(std::string itemName, Ptr<Node> parent)
{
    if (co_await CheckPrefabAsync(itemName)) co_return HandOut(*GetPool(itemName), itemName, parent);
    Debugger::Assert(false, fmt::format("Can't find item - {}", itemName));
    co_return nullptr;
}

Ptr<Node> PoolManager::HandOut(PoolInfo& pool, std::string_view itemName, Ptr<Node> parent)
{
    Recycler* taken = nullptr;
    // The first prepared copy wins: of one occupied and two prepared copies, in that order, the
    // second is taken. Entries whose copy is gone are passed over.
    for (const Weak<Recycler>& idle : pool.pooledObjects)
        if (Recycler* recycler = idle.IfAlive(); recycler && recycler->IsPrepared())
        {
            taken = recycler;
            break;
        }
    if (!taken)
    {
        Debugger::Debug(fmt::format("<color=orange>GetObject:Instantiate: {}, {}</color>", pool.PrefabName(), pool.pooledObjects.size()));
        taken = &Make(pool, itemName, nullptr);
        // Sent before OnGetItem, because PoolRecorder counts a new copy as inactive first and then
        // moves it to the active ones.
        subject.Send(&IPoolEvent::OnInstantiate, itemName, InstantiateReason::GetItem);
    }
    Node& item = taken->GetNode();
    // The parent is set before Reset, so the copy is switched on in its new place.
    if (parent) item.SetParent(parent);
    taken->Reset();
    taken->State = RECYCLE_STATE::OCCUPIED;
    subject.Send(&IPoolEvent::OnGetItem, itemName);
    return item;
}

template <class Visit> void PoolManager::ForEach(std::string_view itemName, Visit&& visit) const
{
    const PoolInfo* const wanted = itemName.empty() ? nullptr : GetPool(itemName);
    // Without this return, an unknown name would look like an empty one below, and all pools would
    // be visited.
    if (!wanted && !itemName.empty()) return;
    for (const Ref<PoolInfo>& pool : pools)
        if (!wanted || pool.Get() == wanted)
            for (const Weak<Recycler>& recycler : pool->pooledObjects)
                if (recycler) visit(*recycler);
}

std::vector<Node*> PoolManager::GetUsingItems(std::string_view itemName) const
{
    std::vector<Node*> items;
    ForEach(itemName, [&](Recycler& recycler)
    {
        if (!recycler.IsPrepared()) items.push_back(&recycler.GetNode());
    });
    return items;
}

int PoolManager::GetPreparedItemCount(std::string_view itemName) const
{
    int count = 0;
    if (!itemName.empty()) ForEach(itemName, [&](Recycler& recycler) { count += recycler.IsPrepared(); });
    return count;
}

// ---- giving back

void PoolManager::GiveBack(Recycler& recycler)
{
    recycler.State = RECYCLE_STATE::ABANDONED;
    recycler.GetNode().EndUse();
    recycler.Release();
    if (recycler.itemName.empty()) recycler.itemName = recycler.GetNode().Name();
}

void PoolManager::Abandon(Recycler& recycler)
{
    GiveBack(recycler);
    // A copy abandoned twice in a frame is queued twice; the first entry makes it PREPARED, and
    // OnLateUpdate then skips the second.
    prepareQueue.emplace_back(&recycler);
    subject.Send(&IPoolEvent::OnAbandon, std::string_view(recycler.itemName));
}

void PoolManager::AbandonImmediate(Recycler& recycler)
{
    GiveBack(recycler);
    Prepare(recycler);
    subject.Send(&IPoolEvent::OnAbandon, std::string_view(recycler.itemName));
}

void PoolManager::Prepare(Recycler& recycler)
{
    // Taken from its last parent, whose end would otherwise destroy the idle copy too.
    recycler.GetNode().SetParent(GetNode());
    recycler.State = RECYCLE_STATE::PREPARED;
}

/// Before the frame's end: a screen that closes then takes with it what still lies on it.
void PoolManager::OnLateUpdate()
{
    for (const Weak<Recycler>& recycler : prepareQueue)
        if (!recycler) Debugger::Warning("There is a null in prepareQueue ! Please check the life cycle of Pool !");
        else if (recycler->State == RECYCLE_STATE::ABANDONED) Prepare(*recycler); // else it came back at once, and may be in use again
    prepareQueue.clear();
}

// ---- clearing

void PoolManager::Clear(bool withoutWarmUpInfo)
{
    subject.Send(&IPoolEvent::OnBeforeClearPool);
    // The loop runs over a copy of the list because UnregisterPool erases from pools. The copy
    // also keeps each pool, and the name passed from it, alive during the call.
    for (const Ref<PoolInfo>& pool : std::vector(pools)) UnregisterPool(pool->itemName, withoutWarmUpInfo);
    subject.Send(&IPoolEvent::OnClearPool);
    Resources::UnloadUnused();
}

void PoolManager::ClearPool(bool withoutWarmUpInfo)
{
    subject.Send(&IPoolEvent::OnBeforeClearPool);
    for (const Ref<PoolInfo>& pool : pools) ClearPooledObjects(*pool, withoutWarmUpInfo);
    subject.Send(&IPoolEvent::OnClearPool);
}

/// Destroys idle copies, the oldest first. True when none is left.
bool PoolManager::ClearPooledObjects(PoolInfo& pool, bool withoutWarmUpInfo)
{
    // How many entries must remain. A negative count from the settings is raised to 0, as it would
    // turn into a huge size_t.
    size_t kept = 0;
    if (withoutWarmUpInfo)
        for (const PoolSetting::WarmUpInfo& info : Setting().warmUpInfos)
            if (info.itemName == pool.itemName) kept = size_t(std::max(info.count, 0));

    const size_t before = pool.pooledObjects.size();
    size_t left = before;
    // left counts all entries, so copies in use help to fill kept. With five idle copies and kept
    // at 2, the first three go, left falls from 5 to 2 and the rest stay. Occupied and abandoned
    // copies stay whatever kept is; entries whose copy is gone are removed like idle ones.
    std::erase_if(pool.pooledObjects, [&](const Weak<Recycler>& recycler)
    {
        if (left <= kept || (recycler && recycler->State != RECYCLE_STATE::PREPARED)) return false;
        if (recycler) recycler->GetNode().Destroy();
        --left;
        return true;
    });
    Debugger::Verbose("PoolInfo.Clear :: {} : ({} / {})", pool.PrefabName(), before - left, before);
    return left == 0;
}

// ---- warm-up

void PoolManager::WarmUpPoolInfo(PoolInfo& pool, std::string_view itemName)
{
    Recycler& made = Make(pool, itemName, GetNode());
    made.GetNode().SetName(std::string(itemName));
    made.Release();
    subject.Send(&IPoolEvent::OnInstantiate, itemName, InstantiateReason::WarmUp);
}

void PoolManager::WarmUpItem(std::string_view itemName, int count)
{
    if (!CheckPrefab(itemName))
    {
        Debugger::Assert(false, fmt::format("Can't find item - {}", itemName));
        return;
    }
    PoolInfo& pool = *GetPool(itemName);
    if (int(pool.pooledObjects.size()) >= count) return;
    for (int missing = count - GetPreparedItemCount(itemName); missing > 0; --missing) WarmUpPoolInfo(pool, itemName);
}

Task<> PoolManager::WarmUpItemAsyncIndividually(std::string itemName)
{
    // The pool is looked up anew for each copy, as a Clear between two of them may have dropped
    // it.
    if (co_await CheckPrefabAsync(itemName)) WarmUpPoolInfo(*GetPool(itemName), itemName);
    else Debugger::Assert(false, fmt::format("Can't find item - {}", itemName));
}

/// Lets a frame pass whenever the work has taken as long as one may last.
class PoolManager::Pace
{
public:
    Pace(int frameRate, int delayFrame) : delayFrame(delayFrame)
    {
        // A negative rate means the program's own: a step of 0.02 s gives 50, and so a budget of
        // 1000 / 50 = 20 ms, which is over from 21 ms on. A rate of 0 gives a budget of 0 and
        // avoids the division.
        if (frameRate < 0) frameRate = int(std::lround(1 / Program::StepLength));
        budget = frameRate == 0 ? 0 : 1000 / frameRate;
    }
    bool IsOver() const { return long((Monotonic::Seconds() - start) * 1000) > budget; }
    Clock::Wait Rest() { return Frame.Frames(delayFrame); }
    void Restart() { start = Monotonic::Seconds(); }

private:
    double start = Monotonic::Seconds();
    long budget; // milliseconds
    int delayFrame;
};

Task<> PoolManager::WarmUpItemAsync(std::string itemName, int count, int frameRate, int delayFrame)
{
    if (!co_await CheckPrefabAsync(itemName))
    {
        Debugger::Assert(false, fmt::format("Can't find item - {}", itemName));
        co_return;
    }
    Pace pace(frameRate, delayFrame);
    // Fixed before the loop, so copies taken or given back during the waits do not change it. A
    // count of 5 with 2 idle makes three; with 5 or more idle the loop does not run.
    for (int missing = count - GetPreparedItemCount(itemName); missing > 0; --missing)
    {
        co_await WarmUpItemAsyncIndividually(itemName);
        if (!pace.IsOver()) continue;
        co_await pace.Rest();
        // Otherwise the rest would count as work, and each further copy would wait again.
        pace.Restart();
    }
}

Task<> PoolManager::WarmUpByRecordAsync(std::vector<PoolSetting::WarmUpInfo> infos, Progress progress, int frameRate, int delayFrame)
{
    int total = 0, completed = 0;
    // The counts are made in full, whatever lies idle already: 3 and 2 give a total of 5, reported
    // first as 0 of 5.
    for (const PoolSetting::WarmUpInfo& info : infos) total += info.count;
    if (progress) progress(0, total);
    Pace pace(frameRate, delayFrame);
    for (const PoolSetting::WarmUpInfo& info : infos)
        for (int i = 0; i < info.count; ++i)
        {
            co_await WarmUpItemAsyncIndividually(info.itemName);
            // Counted even when the item was not found, so the progress still reaches the total.
            ++completed;
            if (progress) progress(completed, total);
            if (!pace.IsOver()) continue;
            co_await pace.Rest();
            pace.Restart();
        }
}

// ---- the facade

static Recycler* RecyclerOf(Ptr<Node> item)
{
    if (!item) return nullptr;
    Recycler* const recycler = item->Get<Recycler>();
    if (!recycler) Debugger::Assert(false, item->Name() + " is not 'VQRecycler' item");
    return recycler;
}

void Pool::ReportOtherKind(const Node& item, const std::type_info& wanted)
{
    Guard([&] { throw std::logic_error(fmt::format("the pool's item {} has no {}", item.Name(), ShortName(wanted))); });
}

void Pool::Abandon(Ptr<Node> item)
{
    if (Recycler* recycler = RecyclerOf(item)) Manager().Abandon(*recycler);
}
void Pool::AbandonImmediate(Ptr<Node> item)
{
    if (Recycler* recycler = RecyclerOf(item)) Manager().AbandonImmediate(*recycler);
}

bool Pool::IsOccupied(const Node& item)
{
    const Recycler* recycler = item.Get<Recycler>();
    if (!recycler) Debugger::Assert(false, item.Name() + " cannot be managed by the pool");
    // Already false for a copy that Abandon has queued, though HandOut cannot take it yet.
    return recycler && recycler->State == RECYCLE_STATE::OCCUPIED;
}

void Pool::Clear(bool force, bool withoutWarmUpInfo)
{
    if (force || clearFlag != ClearFlag::DontClear) Manager().Clear(withoutWarmUpInfo);
}

void Pool::ClearPool(bool force, bool withoutWarmUpInfo)
{
    if (force || clearFlag != ClearFlag::DontClear) Manager().ClearPool(withoutWarmUpInfo);
}

}
