/*
 * Fills the empty space under a short list with a random champion and a line of text. Create
 * builds the parts hidden, Follow names the list to watch, and Update measures the space that the
 * list leaves and shows, sizes or hides the parts accordingly. The champion is chosen only when
 * there is room for the first time, so a long list costs no model.
 */
#include "ui/screens/common/list_teaser.h"

#include "assets/factories/item_assets_factory.h"
#include "engine/core/shared_random.h"
#include "engine/ui/scroll_view.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/character_picture.h"

namespace ui {

// Characters whose bundle isn't loaded are dropped before the draw, so the result is empty if none
// is left.
std::optional<assets::Look> AnyChampion(const Services& services) {
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  auto characters = items.GetAllItemsOfType(metagame::ItemType::CHARACTER);
  std::erase_if(characters, [&](const metagame::ItemConfig* character) {
    return !services->ItemAssets->IsCharacterBundleLoaded(character->Id);
  });
  if (characters.empty()) return std::nullopt;
  const auto any = size_t(core::SharedRandom::Range(0, int32_t(characters.size())));
  return services->ItemAssets->GetLook(
      assets::ItemAssetsFactory::OfferItems(characters[any]->Id, items, true), "");
}

ListTeaserView& ListTeaserView::Create(theme::Parent parent) {
  constexpr float textHeight = 132;
  RectTransform& whole = RectTransform::Create("ListTeaserView", &parent.transform);
  whole.Fill();
  // As the first sibling, the teaser is drawn behind the list and doesn't cover its rows.
  whole.SetAsFirst();
  auto& view = whole.GetObject().Add<ListTeaserView>();
  view._room = &RectTransform::Create("Room", &whole);
  view._room->SetAnchors({0, 0}, {1, 0});
  // Only the room is switched off, not the whole view, because Update must keep running to switch
  // it on again.
  view._room->GetObject().SetActive(false);
  view._rays = &theme::Place(theme::CreateIcon(*view._room, "rays"), {0, 0}, {1500, 1500});
  view._rays->color = core::Color::White.WithAlpha(0.14f);
  RectTransform& stage = RectTransform::Create("Stage", view._room.Get());
  stage.Fill(0, textHeight - 30, 0, 0);
  view._champion = &CharacterPicture::Create(stage, {});
  theme::RectOf(*view._champion).Fill();
  Image& panel = theme::CreatePanel(*view._room, {},
                                    Surface(theme::Navy, 32).Border(3, core::Color::White.WithAlpha(0.16f)));
  panel.takesTouches = false;
  panel.GetRect().SetAnchors({0, 0}, {1, 0});
  panel.GetRect().SetOffsets({0, 24}, {0, 24 + textHeight});
  theme::Lettering lettering = theme::Strong(core::Color::White, 44).Wrapped();
  lettering.style.leastScale = 0.6f;
  view._text = &theme::CreateText(panel, "", lettering);
  view._text->GetRect().Fill(40, 10, 40, 10);
  return view;
}

// Until this is called there is no list, so Update finds no space and keeps the room hidden.
void ListTeaserView::Follow(const Services& services, const ScrollView& list, std::string_view textKey) {
  _services = services;
  _list = &list;
  Localizer::ApplyLocalization(_text.Get(), textKey);
}

void ListTeaserView::Update() {
  // In a view of 1600 units with 700 units of rows, 870 are bare. That is enough to show the
  // champion, but less than `low`, so it is framed closer and without rays. With 2000 bare units,
  // the room stops at 1750.
  constexpr float least = 540, low = 1100, most = 1750, gap = 30;
  const RectTransform* const rows = _list ? _list->Content() : nullptr;
  const float bare = rows ? theme::RectOf(*this).Size().y - rows->Size().y - gap : 0;
  _room->GetObject().SetActive(bare >= least);
  if (bare < least) return;
  _room->SetOffsets({0, 0}, {0, std::min(bare, most)});
  _rays->GetObject().SetActive(bare >= low);  // popups have no room for rays
  _champion->SetFraming(bare < low ? ModelPicture::Framing{0.75f, 2.05f} : CharacterPicture::FullBody);
  // The flag is set before the attempt, so the champion is drawn once and stays the same while
  // rows come and go. If no model was loaded at that moment, only the text and the rays appear.
  if (std::exchange(_isSetUp, true)) return;
  if (const auto champion = AnyChampion(_services)) _champion->Setup(champion->OnPoster());
}

}  // namespace ui
