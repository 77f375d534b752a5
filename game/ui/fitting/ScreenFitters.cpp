/*
 * Fits pictures, scenery, masks and the camera's viewport to the screen or to a parent.
 * ParentCoverer and SideScenery measure again on each update, while the others set their size when
 * they are created, enabled or started. The screen's ratio and the camera's area are statics,
 * worked out once and shared.
 */
#include "game/ui/fitting/ScreenFitters.h"

#include "engine/drawing/Camera.h"
#include "game/data/Define.h"
#include "game/Prelude.h"
#include "ui_framework/makers/MakersDesk.h"

REGISTER(ScaleGrowerByAspectRatio)
REGISTER(ParentCoverer)
REGISTER(SideScenery)
REGISTER(CameraLetterboxSetter)
REGISTER(SpriteMaskScaler)

float ScaleGrowerByAspectRatio::AspectRatio()
{
    static const float aspectRatio = CalculateAspectRatio();
    return aspectRatio;
}

float ScaleGrowerByAspectRatio::CalculateAspectRatio() { return Screen::Size().x / Screen::Size().y; }

void ScaleGrowerByAspectRatio::OnCreated()
{
    // Kept so that each enabling scales from the same size and not from the last result.
    originScale = GetNode().Scale();
    if (originImageSize.x <= 0 || originImageSize.y <= 0)
    {
        Q7NLogger::LogError("(ScaleGrowerByAspectRatio.OnCreated) Invalid value on ScalerByAspectRatio!! ({})", GetNode().Name());
        originImageSize = {1, 1};
    }
    originAspectRatio = originImageSize.x / originImageSize.y;
}

void ScaleGrowerByAspectRatio::OnEnabled()
{
    // A picture for 720 x 1280 (0.5625) on a screen of 1080 x 2400 (0.45) gives 0.8, and so grows
    // by 1.25.
    const float ratio = AspectRatio() / originAspectRatio;
    GetNode().SetScale(originScale * (ratio < 1 ? 1 / ratio : ratio));
}

void ParentCoverer::OnUpdate()
{
    const Vector2 room = GetNode().Parent()->Size(), own = GetNode().Size();
    // The larger need wins, so that both sides are covered: room of 900 x 1200 for 720 x 1280
    // gives 1.25.
    const float scale = std::max({1.f, room.x / own.x, room.y / own.y});
    if (scale != GetNode().Scale().x) GetNode().SetScale(scale);
}

void SideScenery::Fit()
{
    constexpr float smallest = 0.4f;
    // The room is that on one side: a width of 1080 leaves 180, and a picture 200 wide gets 0.9.
    const float room = (GetNode().Size().x - middle) / 2, scale = std::min(room / left->Size().x, largest);
    for (const Weak<Node>& side : {left, right}) side->SetActive(scale >= smallest && !MakersDesk::IsOpen());
    left->SetScale(scale);
    // The negative x mirrors the picture for the right side.
    right->SetScale(Vector3(-scale, scale, 1));
}

void CameraLetterboxSetter::OnStarted()
{
    Camera* const camera = GetNode().Get<Camera>();
    if (!camera) return;
    if (!cameraArea)
    {
        const Rect before = camera->Viewport();
        const Vector2 pixels = Screen::Size() * before.Size();
        // By default the limits are 720 / 1560 = 0.46 and 960 / 1280 = 0.75. A screen at 0.4 gets
        // a height of 0.87, centred between two bars; one at 1 gets a width of 0.75.
        const float aspect = pixels.x / pixels.y, narrowest = minScreenSize.x / maxScreenSize.y, widest = maxScreenSize.x / minScreenSize.y;
        const float height = aspect / narrowest, width = widest / aspect;
        cameraArea = aspect < narrowest ? Rect{0, (1 - height) * 0.5f, 1, height}
                     : aspect > widest  ? Rect{(1 - width) * 0.5f, 0, width, 1}
                                        : before;

        const auto text = [](const Rect& r)
        { return fmt::format("(x:{:.2f}, y:{:.2f}, width:{:.2f}, height:{:.2f})", r.x, r.y, r.width, r.height); };
        if (Define::IsTesting() && *cameraArea != before)
            Q7NLogger::Log("Camera Aspect Reset: {0} -> {1}", text(before), text(*cameraArea));
    }
    camera->SetViewport(*cameraArea);
}

void SpriteMaskScaler::OnCreated()
{
    const Node* const parent = GetNode().Parent();
    if (parent && parent->Size() != Vector2()) GetNode().SetScale({parent->Size().x * maskSize, parent->Size().y * maskSize, 1});
}
