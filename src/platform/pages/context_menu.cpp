#include "platform/pages/context_menu.h"

#include "engine/core/ref.h"
#include "engine/core/text.h"
#include "platform/pages/dom_utils.h"
#include "platform/pages/html_document.h"

namespace platform {

namespace {

struct MenuTexts {
  std::string_view Language, SelectAll, Copy, CopyLink, OpenLink, CopyImageLink, CopyImage, SaveImage,
      OpenVideo, CopyVideoUrl;
};
constexpr MenuTexts kMenuTexts[] = {
    {"fr", "Tout sélectionner", "Copier", "Copier l'adresse du lien", "Ouvrir le lien",
     "Copier l'URL de l'image", "Copier l'image", "Enregistrer l'image sous...", "Ouvrir la vidéo",
     "Copier l'URL de l'vidéo"},
    {"de", "Alle auswählen", "Kopieren", "Link-Adresse kopieren", "Link öffnen", "Bild-URL kopieren",
     "Bild kopieren", "Bild speichern unter...", "Video öffnen", "Video-URL kopieren"},
    {"it", "Seleziona tutto", "Copia", "Copia indirizzo del link", "Apri link", "Copia URL immagine",
     "Copia immagine", "Salva immagine con nome...", "Apri il video", "Copia URL video"},
    {"es", "Seleccionar todo", "Copiar", "Copiar dirección de enlace", "Abrir enlace",
     "Copiar URL de la imagen", "Copiar imagen", "Guardar imagen como...", "Abrir video",
     "Copiar URL de la video"},
    {"ru", "Выбрать все", "Копировать", "Копировать адрес ссылки", "Перейти по ссылке",
     "Копировать адрес изображения", "Копировать изображение", "Сохранить изображение как...",
     "Открыть видео", "Копировать адрес видео"},
    {"sv", "Välj allt", "Kopiera", "Kopiera länkadress", "Öppna länk", "Kopiera bildens URL", "Kopiera bild",
     "Spara bild som...", "Öppna video", "Kopiera video URL"},
    {"hu", "Összes kiválasztása", "Másolás", "Hivatkozás címének másolása", "Hivatkozás megnyitása",
     "Kép URL másolása", "Kép másolása", "Kép mentése másként...", "Videó megnyitása", "Videó URL másolása"},
    {"cs", "Vybrat vše", "Kopírovat", "Kopírovat adresu odkazu", "Otevřít odkaz", "Kopírovat URL snímku",
     "Kopírovat snímek", "Uložit snímek jako...", "Otevřít video", "Kopírovat URL video"},
    {"da", "Vælg alt", "Kopiér", "Kopier link-adresse", "Åbn link", "Kopier billede-URL", "Kopier billede",
     "Gem billede som...", "Åbn video", "Kopier video-URL"},
    {"nl", "Alles selecteren", "Kopiëren", "Link adres kopiëren", "Link openen", "URL Afbeelding kopiëren",
     "Afbeelding kopiëren", "Bewaar afbeelding als...", "Video openen", "URL video kopiëren"},
    {"fi", "Valitse kaikki", "Kopioi", "Kopioi linkin osoite", "Avaa linkki", "Kopioi kuvan URL",
     "Kopioi kuva", "Tallena kuva nimellä...", "Avaa video", "Kopioi video URL"},
    {"", "Select all", "Copy", "Copy link address", "Open link", "Copy image URL", "Copy image",
     "Save image as...", "Open video", "Copy video URL"}};

const MenuTexts& TextsFor(const std::string& language) {
  return *std::ranges::find_if(kMenuTexts, [&](const MenuTexts& texts) {
    return core::EqualsIgnoringCase(std::string_view(language).substr(0, 2), texts.Language) ||
           texts.Language.empty();
  });
}

std::string FileNameIn(const std::string& address) {
  const std::string path = address.substr(0, address.find_first_of("?#"));
  const std::string name = path.substr(path.rfind('/') + 1);
  return name.empty() ? "image.png" : name;
}

}  // namespace

void ShowContextMenu(HtmlDocument& page, SelectionHandler& selection, PageControl& parent,
                     const CssPlacedWord* word, const CssBox* link) {
  const MenuTexts& texts = TextsFor(parent.Language());
  std::vector<PageControl::MenuItem> items;
  // The menu may still be open when the page has gone.
  const auto add = [&](std::string_view text, bool isEnabled, const char* failure,
                       std::function<void()> act) {
    items.push_back({std::string(text), isEnabled,
                     [&page, alive = core::Ref<SelectionHandler>(&selection), failure, act = std::move(act)] {
                       if (alive) page.Attempt(HtmlErrorType::ContextMenu, failure, act);
                     }});
  };
  const bool copies = page.IsSelectionEnabled;
  if (word && link) {
    const std::string address = DomUtils::GetLink(*link);
    const bool isVideo = link->Layout->Video && link->Layout->Video->IsVideo;
    add(isVideo ? texts.OpenVideo : texts.OpenLink, !address.empty(), "Failed to open link",
        [&page, link, address] { page.HandleLinkClicked(address, link->Tag()->Attributes); });
    if (copies)
      add(isVideo ? texts.CopyVideoUrl : texts.CopyLink, !address.empty(),
          "Failed to copy link url to clipboard",
          [&parent, address] { parent.Clipboard().SetText(address); });
    items.emplace_back();
  }
  if (word && word->IsImage() && word->OwnerBox->IsTag("img")) {
    const std::string src = word->OwnerBox->Src();
    const auto picture = word->OwnerBox->Layout->Image->Picture;
    add(texts.SaveImage, picture != nullptr, "Failed to save image",
        [&parent, picture, src] { parent.SaveImage(*picture, FileNameIn(src)); });
    if (copies) {
      add(texts.CopyImageLink, !src.empty(), "Failed to copy image url to clipboard",
          [&parent, src] { parent.Clipboard().SetText(src); });
      add(texts.CopyImage, picture != nullptr, "Failed to copy image to clipboard",
          [&parent, picture] { parent.CopyImage(*picture); });
    }
    items.emplace_back();
  }
  if (word && copies)
    add(texts.Copy, word->Selected.has_value(), "Failed to copy text to clipboard",
        [&] { selection.CopySelectedHtml(parent); });
  if (copies)
    add(texts.SelectAll, true, "Failed to select all text", [&selection] { selection.SelectAll(); });
  if (!items.empty() && items.back().Text.empty()) items.pop_back();
  if (!items.empty()) parent.ShowContextMenu(items);
}

}  // namespace platform
