/*
 * Registers the painted pictures with Sprites under their names and builds sprites for other names
 * from the words in them. ProvideIcons goes through the tables and hands over a maker for each
 * entry, then names MakeOther as the source for the rest. MakeOther looks for a picture file
 * first, then reads a tone and a number from the words, and then searches the tables for a shape
 * or icon that they name. A token stands in if nothing fits.
 */
#include "ui/art/icons.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/render/premultiply.h"
#include "engine/ui/sprite.h"
#include "ui/art/icon.h"

namespace ui::art {
namespace {

// Holds addresses because the lists are defined in other files and their contents aren't constant
// here. The order decides which entry wins if a name occurs twice.
constexpr std::array AllIcons{&MatchIcons,  &PrizeIcons, &LeagueIcons, &SignIcons, &EmojiIcons,
                              &EffectIcons, &EventIcons, &FlagIcons,   &SlamIcons};
constexpr std::array AllShapes{&GearShapes, &BadgeShapes, &PortraitShapes};

constexpr std::pair<std::string_view, Tone> NamedTones[] = {
    {"gold", Tone::Gold},     {"silver", Tone::Silver}, {"bronze", Tone::Bronze}, {"platinum", Tone::Teal},
    {"king", Tone::Violet},   {"common", Tone::Common}, {"rare", Tone::Rare},     {"epic", Tone::Epic},
    {"unique", Tone::Unique}, {"red", Tone::Red},       {"blue", Tone::Blue},     {"green", Tone::Green},
    {"orange", Tone::Orange}, {"violet", Tone::Violet}, {"pink", Tone::Pink},     {"grey", Tone::Grey},
    {"locked", Tone::Grey}};
// MakeOther picks by remainder, so a change to the number or order of these recolours existing
// names.
constexpr Tone AnyTones[] = {Tone::Red,    Tone::Blue,     Tone::Stamina, Tone::Orange,
                             Tone::Violet, Tone::Forehand, Tone::Gold};

std::shared_ptr<Sprite> Painted(const Shape& shape, const Tone& tone, uint32_t kind) {
  // The sprite may be painted after the caller has returned, so shape, tone and kind are copied.
  return std::make_shared<Sprite>(core::Vector2{100, 100}, [=](Drawing& d) { shape.paint(d, tone, kind); });
}

// Splits an icon's name into words: "ClubBadge12" into "club", "badge" and "12".
std::vector<std::string> WordsOf(std::string_view name) {
  std::vector<std::string> words;
  char last = 0;
  for (const char c : name) {
    const bool letter = std::isalpha(uint8_t(c)), digit = std::isdigit(uint8_t(c));
    // A word begins after a separator, where letters and digits meet, and at a capital after a
    // small letter. A run of capitals doesn't split: "XPBag" gives "xpbag". Since last starts as
    // 0, the first letter or digit always begins a word, so back() never meets an empty list.
    const bool begins = !std::isalnum(uint8_t(last)) || digit != bool(std::isdigit(uint8_t(last))) ||
                        (std::isupper(uint8_t(c)) && std::islower(uint8_t(last)));
    last = c;
    if (!letter && !digit) continue;
    if (begins) words.emplace_back();
    words.back() += char(std::tolower(uint8_t(c)));
  }
  return words;
}

// Gives the same result on every platform, unlike std::hash.
uint32_t HashOf(std::string_view text) {
  // This is FNV-1a with 32 bits. Unsigned overflow wraps around, as the language defines.
  uint32_t hash = 2166136261u;
  for (const char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
  return hash;
}

const Shape* ShapeOf(std::string_view word) {
  for (const auto* shapes : AllShapes)
    for (const Shape& shape : *shapes)
      if (shape.name == word) return &shape;
  return nullptr;
}

const Icon* IconOf(std::string_view word) {
  for (const auto* icons : AllIcons)
    for (const Icon& icon : *icons)
      if (icon.name == word) return &icon;
  return nullptr;
}

bool IsIcon(std::string_view word) {
  return IconOf(word) ||
         std::any_of(Signs.begin(), Signs.end(), [&](const Sign& sign) { return sign.name == word; });
}

// The last word that names a tone wins: "gold_red_card" is red.
std::optional<Tone> ToneIn(std::span<const std::string> words) {
  std::optional<Tone> tone;
  for (const std::string& word : words)
    for (const auto& [known, its] : NamedTones)
      if (word == known) tone = its;
  return tone;
}

// Paints a racket string with the sign of the attribute that it improves, as in "blue_stamina_string".
std::shared_ptr<Sprite> WithSign(const Shape& shape, const Tone& tone, const Icon& sign) {
  // The tone is copied because it may be a local of the caller. Shape and sign are kept as
  // references, so they must be table entries, which last as long as the program.
  return std::make_shared<Sprite>(core::Vector2{100, 100}, [=, &shape, &sign](Drawing& d) {
    shape.paint(d, tone, 0);
    d.PaintAndLine(Path().Circle({0, 0}, 25), tone.Fill(), 5, core::Color::White).Push({}, 0.4f);
    sign.paint(d);
    d.Pop();
  });
}

// Badges that operators define for clubs: "green_badge_trophy".
std::shared_ptr<Sprite> OnBadge(const Tone& tone, const Icon& icon) {
  return std::make_shared<Sprite>(core::Vector2{100, 100}, [=, &icon](Drawing& d) {
    PaintShieldGround(d, tone);
    d.Push({}, 0.6f);
    icon.paint(d);
    d.Pop();
  });
}

// Changes a picture to shades of one colour.
void Dye(render::Texture& picture, const Tone& tone) {
  constexpr float dark = 0.3f, middle = 0.68f, light = 0.93f;
  for (int y = 0; y < picture.Height(); ++y)
    for (int x = 0; x < picture.Width(); ++x) {
      const core::Color pixel = picture.GetPixel(x, y);
      const float shade = 0.3f * pixel.r + 0.59f * pixel.g + 0.11f * pixel.b;
      // A shade of 0.3 becomes the tone's line colour, 0.68 its dark and 0.93 its light one, with
      // blends between them: 0.49 lies halfway between line and dark.
      const core::Color dyed = shade < middle
                                   ? core::Lerp(tone.line, tone.dark, (shade - dark) / (middle - dark))
                                   : core::Lerp(tone.dark, tone.light, (shade - middle) / (light - middle));
      picture.SetPixel(x, y, dyed.WithAlpha(pixel.a));
    }
}

// Pictures that aren't painted by code, such as those of bags, are files in content/pictures.
std::shared_ptr<Sprite> FromFile(std::string_view name, const std::optional<Tone>& dye = {}) {
  if (!core::IsPlainFileName(name)) return nullptr;
  const auto file = core::Folders::Content() / "pictures" / (std::string(name) + ".png");
  if (std::error_code error; !std::filesystem::exists(file, error)) return nullptr;
  const auto texture = render::Texture::Load(file);
  // Dyeing has to come before premultiplying, which scales colours by alpha and would make
  // translucent pixels count as darker than they are.
  if (dye) Dye(*texture, *dye);
  texture->filter = render::Filter::Smooth;
  render::Premultiply(*texture);
  return std::make_shared<Sprite>(texture);
}

std::shared_ptr<Sprite> MakeOther(std::string_view name) {
  if (auto picture = FromFile(name)) return picture;
  const std::vector<std::string> words = WordsOf(name);
  // The hash gives a name the same look each time. A number in the name replaces it, the last one
  // if there are several; one too large for 32 bits leaves the value as it was.
  uint32_t kind = HashOf(name);
  const std::optional<Tone> tone = ToneIn(words);
  for (const std::string& word : words)
    if (std::isdigit(uint8_t(word[0]))) std::from_chars(word.data(), word.data() + word.size(), kind);
  const auto paint = [&](const Shape& shape) {
    // With seven tones, kind 12 takes index 12 % 7 = 5, which is Forehand. A tone found in the
    // name goes before this.
    const Tone& usual = shape.varies ? AnyTones[kind % std::size(AnyTones)] : shape.tone;
    if (shape.name == std::string_view("string"))
      for (const std::string& word : words)
        if (const Icon* sign = IconOf(word)) return WithSign(shape, tone.value_or(usual), *sign);
    return Painted(shape, tone.value_or(usual), kind);
  };
  // First tries names that consist of several words in a row.
  for (size_t first = 0; first + 1 < words.size(); ++first) {
    std::string joined = words[first];
    for (size_t next = first + 1; next < words.size(); ++next) joined += "_" + words[next];
    if (const Shape* shape = tone ? ShapeOf(joined) : nullptr) return paint(*shape);
    if (IsIcon(joined)) return Sprites::Find(joined);
  }
  for (auto word = words.rbegin(); word != words.rend(); ++word) {
    if (*word == "bag" || *word == "bags")  // a bag without a picture of its own: "bag", "red_summer_bag"
      if (auto bag = tone ? FromFile("silver_bag", tone) : Sprites::Find("silver_bag")) return bag;
    if (const Shape* shape = ShapeOf(*word)) return paint(*shape);
    if (tone && word->ends_with('s'))  // the plural of a shape's name: "rare_cards"
      if (const Shape* shape = ShapeOf(word->substr(0, word->size() - 1))) return paint(*shape);
    if (const Icon* icon = IconOf(*word); icon && tone && std::ranges::count(words, "badge"))
      return OnBadge(*tone, *icon);
    if (IsIcon(*word)) return Sprites::Find(*word);
  }
  // Names without a known word end here. The token has to stay in the tables, as the pointer isn't
  // tested.
  return paint(*ShapeOf("token"));
}

}  // namespace

// Splits and searches the name as MakeOther does, so both find the same tone; the result is empty
// if there is none.
std::optional<Tone> ToneNamed(std::string_view spriteName) { return ToneIn(WordsOf(spriteName)); }

void ProvideIcons() {
  // The loop variables here and below are references to table entries, so lambdas that capture
  // them by reference stay valid after the loops.
  for (const auto* icons : AllIcons)
    for (const Icon& icon : *icons)
      Sprites::Provide(icon.name, [&icon] {
        auto sprite = std::make_shared<Sprite>(icon.size, icon.paint);
        sprite->largest = icon.largest;
        return sprite;
      });
  for (const Sign& sign : Signs)
    Sprites::Provide(sign.name, [&sign] {
      return std::make_shared<Sprite>(core::Vector2{100, 100}, [&sign](Drawing& d) {
        if (sign.filled) d.Paint(sign.path, core::Color::White);
        d.Line(sign.path, sign.width, core::Color::White);
      });
    });
  for (const Pattern& pattern : Patterns)
    Sprites::Provide(pattern.name, [&pattern] {
      return std::make_shared<Sprite>(core::Vector2{100, 100}, [&pattern](Drawing& d) { pattern.Paint(d); });
    });
  // Under its bare name a shape has its default tone and kind 0, even if varies is set. Longer
  // names such as "blue_racket" are left to MakeOther.
  for (const auto* shapes : AllShapes)
    for (const Shape& shape : *shapes)
      Sprites::Provide(shape.name, [&shape] { return Painted(shape, shape.tone, 0); });
  Sprites::ProvideOthers(MakeOther);

  // Texts refer to these sprites by number.
  Sprites::Number(0, "trophy");
  Sprites::Number(1, "trophy");
  Sprites::Number(14, "coin");
  Sprites::Number(15, "gem");
}

}  // namespace ui::art
