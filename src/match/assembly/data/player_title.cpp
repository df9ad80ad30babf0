/*
 * Ties a name to each member of PlayerTitle and its nested structs, the nested ones first. Each
 * name equals its member's name, so a renamed member needs its entry here changed with it, and a
 * new member needs an entry of its own.
 */
#include "match/assembly/data/player_title.h"

#include "engine/core/fields.h"

using match::PlayerTitle;

FIELDS(PlayerTitle::Asset, {"AssetBundle", &R::AssetBundle}, {"AssetName", &R::AssetName},
       {"Position", &R::Position}, {"League", &R::League})
FIELDS(PlayerTitle::Sprite, {"AssetBundle", &R::AssetBundle}, {"SpriteName", &R::SpriteName})
FIELDS(PlayerTitle::SubtitleText, {"LocalizationKey", &R::LocalizationKey},
       {"TournamentKey", &R::TournamentKey}, {"Year", &R::Year})
FIELDS(PlayerTitle, {"Id", &R::Id}, {"LocalizationKey", &R::LocalizationKey},
       {"LocalizationInfoKey", &R::LocalizationInfoKey}, {"IsEquipped", &R::IsEquipped},
       {"AssetData", &R::AssetData}, {"Border", &R::Border}, {"Background", &R::Background},
       {"Subtitle", &R::Subtitle})
