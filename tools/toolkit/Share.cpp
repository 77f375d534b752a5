#include "engine/scene/Component.h"

namespace Toolkit
{

/// Hears the buttons for feedback and for the privacy notice on trial scenes, where they lead nowhere. The game has its help desk and its
/// own notices.
class Share final : public Engine::Component
{
    DESCRIBE(Share, Engine::Component, SendFeedback, ShowPrivacyPolicyNotice)

public:
    void SendFeedback() {}
    void ShowPrivacyPolicyNotice() {}
};

REGISTER(Share)

}
