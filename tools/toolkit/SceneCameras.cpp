/*
 * Takes pictures through a camera that is kept off the screen, and lays a veil over the scene
 * whose opacity is animated. RenderTextureCamera settles its size when it is created, and its
 * later pictures use that. GUISceneFader makes its veil in Init, which has to run before a colour
 * is set.
 */
#include "tools/toolkit/SceneCameras.h"

#include "engine/drawing/Canvas.h"
#include "tools/toolkit/Pictures.h"

namespace Toolkit
{

using namespace Engine;

REGISTER(RenderTextureCamera)
REGISTER(GUISceneFader)

void RenderTextureCamera::OnCreated()
{
    if (useFullScreen)
    {
        width = int(Screen::Size().x);
        height = int(Screen::Size().y);
    }
    GetNode().GetOrAdd<Camera>().SetEnabled(false);
}

Ref<Texture> RenderTextureCamera::BuildTexture2D()
{
    const Picture picture = GetNode().Get<Camera>()->Shoot(width, height);
    return picture.IsEmpty() ? Ref<Texture>() : Texture::Create(picture, useMipMap);
}

bool RenderTextureCamera::BuildTexture2D(Texture& texture)
{
    // Tested before a picture is taken. In a larger texture the pixels beyond width and height
    // stay as they were.
    if (texture.Width() < width || texture.Height() < height) return false;
    const Picture picture = GetNode().Get<Camera>()->Shoot(width, height);
    if (picture.IsEmpty()) return false;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) texture.SetPixel(x, y, picture.At(x, y));
    return true;
}

bool RenderTextureCamera::Clear()
{
    Camera& camera = *GetNode().Get<Camera>();
    const LayerMask layers = camera.Layers();
    // The layers are put back before the result is looked at, so an empty picture leaves the
    // camera as it was too.
    camera.SetLayers({0});
    const Picture picture = camera.Shoot(width, height);
    camera.SetLayers(layers);
    return !picture.IsEmpty();
}

void GUISceneFader::Init()
{
    const Ref<Node> canvas = Node::Create("SceneFader", GetNode());
    canvas->Add<Canvas>().SetSorting(SortingLayer::Front, 32000);
    const Ref<Node> image = Node::Create("Veil", canvas);
    image->Stretch();
    veil = &image->Add<Image>();
    veil->SetSprite(Sprite::Create(CreateDummyTexture(32, 32, {0, 0, 0}))); // black, whatever the colour
    veil->SetTouchable(false);
    veil->SetColor(fadeColor);
}

void GUISceneFader::SetFadeColor(Color value)
{
    fadeColor = value;
    veil->SetColor(value);
}

void GUISceneFader::Fade(float seconds, float alpha)
{
    if (seconds <= 0) return;
    // Each step stores its colour in fadeColor, so a fade that replaces a running one starts from
    // the alpha reached and doesn't jump.
    fade = TweenValue(fadeColor.a, alpha, seconds, [this](float now) { SetFadeColor({0, 0, 0, now}); }).SetEase(EaseKind::Linear);
}

}
