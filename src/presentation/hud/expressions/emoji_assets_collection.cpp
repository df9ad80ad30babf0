/*
 * Holds the fixed catalogue of emojis and quick messages and finds entries in it by id. A lookup
 * compares whole ids from the front of the list, so it returns the first match, or null when none
 * matches. The pointer it returns leads into the collection's own vectors and must not outlive the
 * collection.
 */
#include "presentation/hud/expressions/emoji_assets_collection.h"

namespace presentation {

const std::shared_ptr<const EmojiAssetsCollection>& EmojiAssetsCollection::Standard() {
  // Built once, on the first call, then shared. The message ids contain "bubble" and the emoji ids
  // don't, which EmojiVisualSystem needs: "bubble_oops" goes out as speech, "emoji_wow" as an
  // emoji.
  static const auto standard = std::make_shared<const EmojiAssetsCollection>(
      std::vector<EmojiData>{{"emoji_smile", "emoji_smile"},
                             {"emoji_laugh", "emoji_laugh"},
                             {"emoji_cool", "emoji_cool"},
                             {"emoji_wow", "emoji_wow"},
                             {"emoji_thumbs_up", "emoji_thumbs_up"},
                             {"emoji_cry", "emoji_cry"},
                             {"emoji_angry", "emoji_angry"},
                             {"emoji_love", "emoji_love"}},
      std::vector<SpeechBubbleData>{{"bubble_good_luck", "speech_bubble_good_luck"},
                                    {"bubble_nice_shot", "speech_bubble_nice_shot"},
                                    {"bubble_well_played", "speech_bubble_well_played"},
                                    {"bubble_thanks", "speech_bubble_thanks"},
                                    {"bubble_oops", "speech_bubble_oops"},
                                    {"bubble_close_one", "speech_bubble_close_one"}});
  return standard;
}

const EmojiData* EmojiAssetsCollection::GetEmojiData(std::string_view emojiId) const {
  const auto found = std::ranges::find(_emojiData, emojiId, &EmojiData::EmojiId);
  return found == _emojiData.end() ? nullptr : &*found;
}

const SpeechBubbleData* EmojiAssetsCollection::GetSpeechBubbleData(std::string_view speechBubbleId) const {
  const auto found = std::ranges::find(_speechBubbleData, speechBubbleId, &SpeechBubbleData::MessageId);
  return found == _speechBubbleData.end() ? nullptr : &*found;
}

}  // namespace presentation
