#pragma once

namespace Sandbox
{

/// Makes the player whose data are open one who has been here before, has cleared so many levels and is owed nothing for them.
void BeginCleared(int level);

/// For a while no bundle or piggy bank opens by itself.
void HaveSeenAllOffers();

}
