/*
 * Shows a notice when the store cannot be read or written, and takes it down when the trouble has
 * passed. UntilRead holds up its caller until the store is read; Watch then loops beside the
 * running game. Both build the notice through Show, and the one button quits or closes according
 * to whether the store was read.
 */
#include "game/app/StoreNotice.h"

#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/store/Store.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/app/LocalizationMediator.h"

REGISTER(StoreNotice)

static const char* KeyOf(StoreTrouble trouble)
{
    switch (trouble)
    {
    case StoreTrouble::InUse: return "STORE_IN_USE";
    case StoreTrouble::Unwritable: return "STORE_UNWRITABLE";
    default: return "STORE_UNREADABLE";
    }
}

Ref<StoreNotice> StoreNotice::Show(const char* key)
{
    if (!LocalizationHelper::TryGetString(key)) Guard(LocalizationMediator::Initialize); // the game itself reads its texts later
    const Ref<Node> node = Template::Named("StoreNotice")->Make();
    // Kept across scene loads, as the trouble may outlast the scene in which it was first shown.
    Scenes::Keep(*node);
    const Ref<StoreNotice> notice(node->Get<StoreNotice>());
    notice->descText->SetKey(key);
    return notice;
}

/// Nobody sees the notice, or closes the other game.
static void EndRun(std::string_view why)
{
    fmt::print(stderr, "{}\n", why);
    EnvironmentArgumentHelper::ExitCode = 1;
    Program::Quit();
}

Task<> StoreNotice::UntilRead()
{
    if (Store::Main().WasRead()) co_return;
    const Ref<StoreNotice> notice = Show(KeyOf(Store::Main().Trouble()));
    notice->backdrop->SetActive(true);
    notice->buttonText->SetKey("STORE_QUIT");
    do {
        // Set anew in each round, because the reason can change between two tries, say from in use
        // to unwritable.
        notice->descText->SetKey(KeyOf(Store::Main().Trouble()));
        if (EnvironmentArgumentHelper::RunsUnwatched()) EndRun(notice->descText->GetText());
        co_await Frame.DelayRealTime(1);
    } while (!Store::Main().TryToRead());
    notice->GetNode().DestroyNow();
}

Task<> StoreNotice::Watch()
{
    if (Store::Main().WasDamaged()) Show("STORE_DAMAGED");
    while (true)
    {
        co_await Frame.Until([] { return Store::Main().Trouble() != StoreTrouble::None; });
        const Ref<StoreNotice> notice = Show(KeyOf(Store::Main().Trouble()));
        co_await Frame.Until([] { return Store::Main().Trouble() == StoreTrouble::None; });
        // The player may have closed it with the button while the trouble lasted.
        if (notice) notice->GetNode().Destroy();
    }
}

void StoreNotice::OnClickButton()
{
    // Once the store was read the game can go on, so the button just closes the notice. Before
    // that there is no progress to play with, and it quits.
    if (Store::Main().WasRead()) GetNode().Destroy();
    else Program::Quit();
}
