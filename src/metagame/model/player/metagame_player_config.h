#pragma once

namespace json {
class Value;
}

namespace metagame {

struct AppealsConfiguration {
  std::string AppealsURL;

  // Where banned players can object.
  std::string GetPlayerAppealURL(std::string_view publicId) const {
    return AppealsURL + std::string(publicId);
  }
};

struct MetagamePlayerConfig {
  int32_t InitialDecksQty = 0, MaxFavoriteItems = 0;
  metagame::AppealsConfiguration AppealsConfiguration;
  std::string PictureAccessToken;  // for requests of profile pictures

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing
};

// The first changes of a player's name are free, further ones cost gems.
struct NameChangeConfig {
  int32_t FreeNameChangeCount = 0, NameChangeCost = 0;
};

struct MetagamePacksConfig {
  NameChangeConfig NameChange;

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing
};

// How decks are recommended to players.
struct MetagameDeckRecommendationConfig {
  using Weights = std::map<std::string, float, std::less<>>;  // by attribute, such as "servePower"

  std::string NotificationMinTour = "Tour1";
  std::map<std::string, Weights, std::less<>> StatWeightsPerCharacter;
  float StaminaAgilityRatio = 0.5f;

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing
};

// Set by the client once it has asked the back end for the newest version.
struct MetagameVersionConfig {
  bool GameUpdateAvailable = false;
};

}  // namespace metagame
