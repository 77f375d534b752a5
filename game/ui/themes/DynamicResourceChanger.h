/*
 * Switches a row between two looks by going through its lists of images and texts and giving each
 * the one of its two values that fits. Targets that are gone are passed over.
 */
#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/Prelude.h"

/// A field of a list's row that makes the player's own entry look different from the others'.
struct DynamicResourceChanger
{
    DESCRIBE_RECORD(DynamicResourceChanger, changeSpriteInfos, changeMaterialInfos)

    struct ChangeSpriteData
    {
        DESCRIBE_RECORD(ChangeSpriteData, targetImage, spriteOnNormal, spriteOnMyInfo)
        Weak<Image> targetImage;
        Ref<Sprite> spriteOnNormal, spriteOnMyInfo;
    };
    struct ChangeMaterialData
    {
        DESCRIBE_RECORD(ChangeMaterialData, targetText, materialOnNormal, materialOnMyInfo)
        Weak<Text> targetText;
        std::string materialOnNormal, materialOnMyInfo; // text styles
    };

    // Both looks are set outright, so a call with false undoes an earlier one with true. The
    // chosen sprite or style is passed on even if it is empty, so fill in both sides of an entry.
    void SetDynamicResources(bool isMyInfo) const
    {
        for (const ChangeSpriteData& info : changeSpriteInfos)
            if (info.targetImage) info.targetImage->SetSprite(isMyInfo ? info.spriteOnMyInfo : info.spriteOnNormal);
        for (const ChangeMaterialData& info : changeMaterialInfos)
            if (info.targetText) info.targetText->SetStyle(isMyInfo ? info.materialOnMyInfo : info.materialOnNormal);
    }

    std::vector<ChangeSpriteData> changeSpriteInfos;
    std::vector<ChangeMaterialData> changeMaterialInfos;
};
