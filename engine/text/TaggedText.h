#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine
{

/// A text taken apart at its tags, which Text.h lists.
struct TaggedText
{
    /// What the tags around a piece say. What they leave open is as the whole text has it.
    struct Look
    {
        std::optional<Color> color, outlineColor;
        std::optional<float> outline;
        float size = 0; // in units; below 0 in shares of the text's own
        float indent = 0;
        int link = -1; // among `links`
        bool isBold = false;
    };
    struct Piece
    {
        size_t begin, end; // in `plain`
        Look look;
        Ref<Sprite> sprite; // shown in place of its one character
    };

    explicit TaggedText(std::string_view text);

    std::string plain; // without the tags
    std::vector<Piece> pieces;
    std::vector<std::string> links;

private:
    bool ReadTag(std::string_view name, std::string_view value); // false when it is none
    bool Open(std::string_view name, std::string_view value, Look& next);
    void EndPiece(Ref<Sprite> sprite = nullptr);

    Look look;
    std::vector<std::pair<std::string, Look>> open; // each tag with the look before it
};

}
