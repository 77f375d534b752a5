/*
 * Turns a camera's draw list into vertices and batches for the device. Once Clear has set the
 * view, Paint walks the list and lets each visible renderer call back into the Draw methods, while
 * PaintMasks does so for the shapes of one realm's masks. Every quad ends in AddQuad, which stamps
 * it with the shared `look` and joins it to the last batch if it fits. Batches hold bare pointers
 * to textures and materials, so those must live until the device has drawn them.
 */
#include "engine/drawing/Painter.h"

#include "engine/core/Guard.h"
#include "engine/drawing/Mesh.h"

namespace Engine
{

// 12 bytes of position, 8 of uv, 4 of colour and eight single ones.
static_assert(sizeof(Painter::Vertex) == 32, "as the device reads it");

void Painter::Clear(const Rect& part, float dots)
{
    seen = part;
    dotsPerUnit = dots;
    vertices.clear();
    batches.clear();
    pictures.clear();
}

void Painter::Paint(const DrawList& list)
{
    // Kept for SetMaterial, which a renderer may call again during its Draw and which asks this
    // list about sprite masks.
    painted = &list;
    isMask = false;
    for (size_t i = 0; i < list.Count(); ++i)
    {
        const DrawList::Item& item = list[i];
        opacity = item.opacity;
        if (opacity * item.renderer->GetColor().a <= 0) continue;
        inside = item.inside;
        outside = item.outside;
        realm = item.realm;
        look.clip = item.clip;
        Begin(*item.renderer);
    }
}

// While isMask is set, SetColor and SetMaterial do nothing, so a mask's renderer cannot replace
// the colour of its channel. The emptied `look` has no mask bits, so masks are not masked
// themselves, but their clip still holds.
void Painter::PaintMasks(const DrawList& list, uint16_t of)
{
    static constexpr Color channels[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    isMask = true;
    inside = outside = 0;
    opacity = 1;
    for (const DrawList::Mask& mask : list.Masks())
    {
        if (mask.realm != of) continue;
        look = {};
        look.clip = mask.clip;
        look.flash = 255;
        shader = nullptr;
        color = channels[mask.channel];
        space = mask.place;
        if (mask.renderer) Guard([&] { mask.renderer->Draw(*this); });
        else
        {
            // The pivot lands on the node's origin: 100 by 50 with pivot (0.5, 0.5) starts at
            // (-50, -25).
            const Vector2 size = mask.sprite->Size(), pivot = mask.sprite->Pivot();
            Draw(*mask.sprite, {-size.x * pivot.x, -size.y * pivot.y, size.x, size.y});
        }
    }
}

// Sets space, colour and material afresh, so that what one renderer changed does not reach the
// next.
void Painter::Begin(Renderer& renderer)
{
    space = renderer.GetNode().World();
    SetColor(renderer.GetColor());
    SetMaterial(renderer.GetMaterial());
    Guard([&] { renderer.Draw(*this); });
}

void Painter::SetColor(Color value)
{
    // Starts from the raw value, so repeated calls do not fade twice: alpha 0.5 under opacity 0.5
    // is 0.25 each time.
    if (!isMask) color = value.WithAlpha(value.a * opacity);
}

void Painter::SetMaterial(Ptr<Material> value)
{
    if (isMask) return;
    const Material* const material = value.Get();
    look.additive = look.grey = look.flash = 0;
    // Inside 1 and outside 2 make 33. This comes before the null check because a renderer without
    // a material must obey masks too.
    look.masks = uint8_t(inside | outside << 4);
    shader = nullptr;
    if (!material) return;
    look.additive = ToByte(material->Additive());
    look.grey = ToByte(1 - material->Saturation());
    look.flash = ToByte(material->Flash());
    if (material->Mask() != MaskUse::None && painted->HasSpriteMasks(realm)) look.masks |= material->Mask() == MaskUse::Inside ? 1 : 16;
    if (!material->Shader().empty()) shader = material;
}

// A quad without its own texture fits a batch with any, and a batch without one takes the first
// that comes; realms work alike. So plain, texture A, plain can share a batch, and texture B opens
// another. The returned pointer holds only until the next quad, as the vector may move.
Painter::Vertex* Painter::AddQuad(const Surface& from, float edge, const Rect& spritePart)
{
    const Texture* const texture = from.kind == Surface::Own ? from.texture : nullptr;
    const auto fits = [&](const Batch& batch)
    {
        return batch.material == shader && (!shader || batch.spritePart == spritePart) &&
               (!texture || !batch.texture || batch.texture == texture) && (!look.masks || batch.realm < 0 || batch.realm == realm);
    };
    if (batches.empty() || !fits(batches.back())) batches.push_back({vertices.size() / 4, 0, texture, shader, -1, spritePart});
    if (texture) batches.back().texture = texture;
    if (look.masks) batches.back().realm = realm;
    ++batches.back().count;

    look.kind = from.kind;
    look.page = from.page;
    look.edge = ToByte(edge);
    vertices.resize(vertices.size() + 4, look);
    return &vertices[vertices.size() - 4];
}

void Painter::Prepare(const Sprite& sprite, float scale) const
{
    sprite.Prepare(scale * dotsPerUnit * std::max(space.x.Length(), space.y.Length()));
}

void Painter::Draw(const Surface& from, const Corner (&corners)[4], float edge)
{
    Vertex* vertex = AddQuad(from, edge);
    for (const Corner& corner : corners)
    {
        vertex->position = space.Point(corner.position);
        vertex->uv = corner.uv;
        vertex->color = ToColor32(color * corner.color);
        ++vertex;
    }
}

void Painter::Draw(const Sprite& sprite, const Rect& place, const Rect& part, Color tint)
{
    const Vector3 origin = space.Point({place.x, place.y}), across = space.x * place.width, up = space.y * place.height;
    // The lower left of the box around the turned quad: origin.x 3 with across.x -10 and up.x 0
    // gives -7.
    const float x = origin.x + std::min(across.x, 0.f) + std::min(up.x, 0.f), y = origin.y + std::min(across.y, 0.f) + std::min(up.y, 0.f);
    if (x > seen.Right() || y > seen.Top() || x + std::abs(across.x) + std::abs(up.x) < seen.x ||
        y + std::abs(across.y) + std::abs(up.y) < seen.y)
        return; // its art is not to be read for nothing
    const bool isWhole = part == Rect{0, 0, 1, 1}; // what is sliced or filled keeps the sprite's own scale
    Prepare(sprite, isWhole ? std::max(place.width / sprite.Size().x, place.height / sprite.Size().y) : 1);
    const Rect& all = sprite.Part();
    // With all.x 0.2 and all.width 0.4, a part from 0.5, 0.5 wide, runs from 0.4 to 0.6.
    const float left = all.x + all.width * part.x, right = left + all.width * part.width;
    const float bottom = all.y + all.height * part.y, top = bottom + all.height * part.height;
    const Color32 shade = ToColor32(color * tint);
    Vertex* const vertex = AddQuad(sprite.From(), 0.5f, all);
    vertex[0].position = origin;
    vertex[1].position = origin + across;
    vertex[2].position = origin + across + up;
    vertex[3].position = origin + up;
    vertex[0].uv = {left, bottom};
    vertex[1].uv = {right, bottom};
    vertex[2].uv = {right, top};
    vertex[3].uv = {left, top};
    for (int i = 0; i < 4; ++i) vertex[i].color = shade;
}

void Painter::Draw(const Rect& place, Color tint)
{
    Draw(Surface(), {{{place.x, place.y}, {}, tint},
                     {{place.Right(), place.y}, {}, tint},
                     {{place.Right(), place.Top()}, {}, tint},
                     {{place.x, place.Top()}, {}, tint}});
}

// Sizes the picture by the dots it covers, at most 4 a unit and 4096 a side: 300 units at 1.5 dots
// make 450. A new size resets surface and view and puts a fresh 1 by 1 texture in place for the
// batch to point to.
void Painter::Draw(MeshPicture& picture)
{
    const float dots = std::min(dotsPerUnit * std::max(space.x.Length(), space.y.Length()), 4.f);
    const int width = std::clamp(int(std::lround(picture.area.width * dots)), 1, 4096),
              height = std::clamp(int(std::lround(picture.area.height * dots)), 1, 4096);
    if (!picture.texture || picture.width != width || picture.height != height)
    {
        picture.texture = Texture::Create(1, 1);
        picture.width = width;
        picture.height = height;
        picture.surface = 0;
        picture.view = 0;
    }
    pictures.push_back(&picture);
    const Rect& area = picture.area;
    const float part = picture.part;
    Draw({Surface::Own, 0, picture.texture.Get()}, {{{area.x, area.y}, {0, 0}, {}},
                                                    {{area.Right(), area.y}, {part, 0}, {}},
                                                    {{area.Right(), area.Top()}, {part, part}, {}},
                                                    {{area.x, area.Top()}, {0, part}, {}}});
}

}
