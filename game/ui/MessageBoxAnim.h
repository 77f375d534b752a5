#pragma once

#include "engine/drawing/Opacity.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

/// A short notice in the middle of the screen, which stops nothing and goes by itself:
///     MessageBoxAnim::Show("NETWORK_UNSTABLE", 1000, 1);
class MessageBoxAnim : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(MessageBoxAnim, Q7NModule::VQPool::Recycler, canvasGroup, scaleRoot, messageText, inboxIcon)

public:
    /// The message is a key of the string tables, or shows as it is. So many taps or keys send it away early. It may stand higher than in
    /// the middle, and have a letter on it when something waits for the player.
    static Ptr<MessageBoxAnim> Show(std::string_view message, int durationMillisecond, int closeCount, float height = 0,
                                    bool hasInboxIcon = false);
    static Ptr<MessageBoxAnim> ShowText(std::string text, int durationMillisecond, int closeCount, float height = 0,
                                        bool hasInboxIcon = false); // as it is

protected:
    void OnUpdate() override;
    void OnDisabled() override;

private:
    Task<> Display();
    Task<> Pop(float punch, float alpha);

    Weak<Opacity> canvasGroup;
    Weak<Node> scaleRoot, inboxIcon;
    Weak<Text> messageText;
    int duration = 0, closeInputCount = 0;
    bool canCloseForce = false;
};
