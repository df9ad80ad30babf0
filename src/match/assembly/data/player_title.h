#pragma once

namespace match {

// A title that a player shows beside the name, with the keys of its texts and the art around it.
struct PlayerTitle {
  struct Asset {
    std::string AssetBundle, AssetName;
    int32_t Position = 0;  // the place won, from 1
    std::string League;
  };
  struct Sprite {
    std::string AssetBundle, SpriteName;
  };
  struct SubtitleText {
    std::string LocalizationKey, TournamentKey;
    int32_t Year = 0;
  };

  std::string Id, LocalizationKey, LocalizationInfoKey;
  bool IsEquipped = false;
  std::optional<Asset> AssetData;
  std::optional<Sprite> Border, Background;
  std::optional<SubtitleText> Subtitle;
};

}  // namespace match
