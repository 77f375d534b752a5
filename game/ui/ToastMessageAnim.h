#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

/// A few words that grow in, float upwards and fade. They show as they are given.
///     ToastMessageAnim::ShowOnPopup(Localized("Locked"), GetNode(), ToastMessageAnim::TextColor::Purple, 1);
class ToastMessageAnim : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(ToastMessageAnim, Q7NModule::VQPool::Recycler, canvasRectTransform, scaleRoot, messageText, plate, purple, brown)

public:
    enum class TextColor { Purple, Brown };
    using Parent = Ptr<Node>;

    /// At a point of the world, or in the middle where that is zero. It takes the place of the toast that has its key; an empty key is
    /// nobody's.
    static Ptr<ToastMessageAnim> Show(std::string message, float fontSize, Parent parent, TextColor textColor, std::string key, float dur,
                                      Vector3 position = {});
    static Ptr<ToastMessageAnim> ShowOnPopup(std::string message, Parent parent, TextColor textColor, float dur)
    {
        return Show(std::move(message), 40, parent, textColor, "", dur);
    }
    static void ShowOnGainItem(std::string message, Vector3 position)
    {
        Show(std::move(message), 50, nullptr, TextColor::Brown, "", 1, position);
    }
    static void Hide(const std::string& key);

    void Abandon(); // ends it at once
    Node& GetRootTransform() const { return *scaleRoot; }

protected:
    void OnDisabled() override;

private:
    void Display(float dur, Vector3 position);

    Weak<Node> canvasRectTransform, scaleRoot;
    Weak<Text> messageText;
    Weak<Image> plate; // under a purple one, which stands on whatever the popup shows there
    std::string purple, brown; // styles
    std::string key;
};
