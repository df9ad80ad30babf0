/*
 * Loads paints, looks, items and characters from two JSON files on first use and answers lookups
 * from that one constant table. Variants of a look, such as the one for a poster, are made by
 * copying it and changing a few fields. Wear instead lays the JSON fields of a part over an
 * existing look. Parts stay JSON for that reason: only the JSON tells which fields were given and
 * which were left out.
 */
#include "assets/characters/look.h"

#include "engine/core/fields.h"
#include "engine/core/folders.h"

// The strings are the keys of looks in JSON, for whole looks as well as for parts, so renaming one
// changes the stored format.
FIELDS(assets::Look, {"Skin", &R::Skin}, {"Hair", &R::Hair}, {"Eyes", &R::Eyes}, {"Shirt", &R::Shirt},
       {"Stripe", &R::Stripe}, {"Shorts", &R::Shorts}, {"Sock", &R::Sock}, {"Shoe", &R::Shoe},
       {"Sole", &R::Sole}, {"Band", &R::Band}, {"Wrist", &R::Wrist}, {"Frame", &R::Frame}, {"Grip", &R::Grip},
       {"Strings", &R::Strings}, {"Armband", &R::Armband}, {"Style", &R::Style}, {"Face", &R::Face},
       {"Shoes", &R::Shoes}, {"Wristbands", &R::Wristbands}, {"Racket", &R::Racket}, {"Wrap", &R::Wrap},
       {"FrameShimmers", &R::FrameShimmers}, {"Trail", &R::Trail}, {"Splash", &R::Splash},
       {"StringSound", &R::StringSound}, {"StringGhost", &R::StringGhost}, {"MoveGhost", &R::MoveGhost},
       {"LeftHanded", &R::LeftHanded}, {"LockCustomizations", &R::LockCustomizations}, {"Stance", &R::Stance},
       {"LeftHandProp", &R::LeftHandProp}, {"RightHandProp", &R::RightHandProp},
       {"PropOnHips", &R::PropOnHips}, {"DisableHairPhysicsInMenu", &R::DisableHairPhysicsInMenu},
       {"UIHeightAdjust", &R::UIHeightAdjust})

namespace assets {

namespace {

// The members that name a paint, for the check in ReadPart. A new one has to be added here, or a
// misspelt paint would pass unnoticed until something is painted with it.
constexpr std::array Paints = {
    &Look::Skin,  &Look::Hair,  &Look::Eyes,    &Look::Shirt,   &Look::Stripe,      &Look::Shorts,
    &Look::Sock,  &Look::Shoe,  &Look::Sole,    &Look::Band,    &Look::Wrist,       &Look::Grip,
    &Look::Frame, &Look::Trail, &Look::Strings, &Look::Armband, &Look::StringGhost, &Look::MoveGhost};

// Reads into a temporary look only to let bad fields and unknown paints throw here. The JSON
// itself is kept, since a full Look would also carry defaults and overwrite fields that the part
// doesn't mention.
void ReadPart(const json::Place& place, const json::Value& value, LookPart& part) {
  Look look;
  const auto& type = json::TypeOf<Look>();
  type.read(type, place, value, &look);
  for (const auto paint : Paints)
    if (const std::string& name = look.*paint; !name.empty()) PaintNamed(name);
  part.Fields = value;
}
json::Value WritePart(const LookPart& part) { return part.Fields; }

// The transparent comparison std::less<> lets the maps be searched with a string_view without
// building a string.
struct Looks {
  std::map<std::string, render::Paint, std::less<>> paints;
  std::map<std::string, Look, std::less<>> looks;
  std::map<std::string, json::Value, std::less<>> items;  // by item: the parts of a look that it changes
  std::map<std::string, std::string, std::less<>> characters;

  Looks() {
    const json::Value file = json::ParseFile(core::Folders::Content() / "characters/looks.json");
    for (const auto& [name, colors] :
         json::Read<std::map<std::string, std::vector<std::string>>>(file.At("paints")))
      paints.emplace(name, render::Paint::Hex(colors.at(0), colors.at(1), colors.at(2)));
    for (auto& [name, look] : json::Read<std::map<std::string, Look>>(file.At("looks")))
      looks.emplace(name, look);
    const json::Value cards = json::ParseFile(core::Folders::Content() / "characters/cards.json");
    // Items are kept as plain JSON here. Reading them as LookPart would run ReadPart, whose
    // PaintNamed calls All() while its static object is still being constructed, which C++ doesn't
    // allow.
    items = json::Read<decltype(items)>(cards.At("items"));
    for (auto& [itemId, name] : json::Read<std::map<std::string, std::string>>(cards.At("characters"))) {
      // Makes a wrong name fail at loading, not when the character is first shown.
      if (!looks.contains(name))
        throw core::Format("the character " + itemId + " has no look \"" + name + "\"");
      characters.emplace(itemId, name);
    }
  }
  static const Looks& All() {
    static const Looks all;
    return all;
  }
};

}  // namespace

// The pointer stays valid until the program ends, as the table is never changed after loading.
const Look* Look::Find(std::string_view name) {
  const auto found = Looks::All().looks.find(name);
  return found == Looks::All().looks.end() ? nullptr : &found->second;
}

const Look& Look::Named(std::string_view name) {
  if (const Look* look = Find(name)) return *look;
  throw core::OutOfRange("no look of a character is named " + std::string(name));
}

std::vector<std::string> Look::Names() {
  std::vector<std::string> names;
  for (const auto& [name, look] : Looks::All().looks) names.push_back(name);
  return names;
}

Look Look::OnPoster() const {
  Look posing = *this;
  // The result differs from the present stance in every case: FistUp becomes RacketOnShoulder, and
  // all others become FistUp.
  posing.Stance = Stance == MenuStance::FistUp ? MenuStance::RacketOnShoulder : MenuStance::FistUp;
  return posing;
}

Look Look::FacingGiant() const {
  Look small = *this;
  small.Stance = MenuStance::LooksUp;
  small.LeftHandProp = small.RightHandProp = Prop::None;
  return small;
}

Look Look::AsGiant() const {
  // Starts from the other variant because that already empties both hands; only its stance has to
  // be replaced.
  Look giant = FacingGiant();
  giant.Stance = MenuStance::LeansOver;
  giant.LeftHanded = false;  // the edge that the giant leans over rises to their left
  if (!Has(FaceDetail::Frown)) giant.Face.push_back(FaceDetail::Frown);
  return giant;
}

// An unknown id is ignored without an error, since an item without an entry simply doesn't change
// the look.
void Look::Wear(std::string_view itemId) {
  if (const auto item = Looks::All().items.find(itemId); item != Looks::All().items.end())
    Wear(LookPart{item->second});
}

void Look::Wear(const LookPart& part) {
  // Has to be copied before the read, which overwrites this look in place. With locked
  // customizations the shoes, wristbands and armband are then put back from it, while a new racket
  // frame stays.
  const Look own = *this;
  const auto& type = json::TypeOf<Look>();
  type.read(type, json::Place("look", json::Strict), part.Fields, this);
  if (!own.LockCustomizations) return;
  std::tie(Shoe, Sole, Shoes) = std::tie(own.Shoe, own.Sole, own.Shoes);
  std::tie(Wrist, Wristbands, Armband) = std::tie(own.Wrist, own.Wristbands, own.Armband);
}

std::string Look::NameOfCharacter(std::string_view itemId) {
  const auto found = Looks::All().characters.find(itemId);
  return found == Looks::All().characters.end() ? "" : found->second;
}

render::Paint PaintNamed(std::string_view name) {
  if (name.starts_with('#'))
    if (const auto color = core::Color::ParseHex(name))
      return {*color, (*color * *color * 0.7f).WithAlpha(1), (*color * *color * 0.2f).WithAlpha(1)};
  // A text with # that isn't a valid colour also arrives here and is then reported as an unknown
  // name.
  const auto found = Looks::All().paints.find(name);
  if (found == Looks::All().paints.end()) throw core::OutOfRange("no paint is named " + std::string(name));
  return found->second;
}

}  // namespace assets

// ReadPart and WritePart are in an unnamed namespace, so they can only be registered in this file.
JSON_TYPE(assets::LookPart, assets::ReadPart, assets::WritePart)
