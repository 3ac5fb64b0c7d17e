// The card of an article, a kit or an associated article.
#pragma once

#include <memory>
#include <string_view>

namespace norvo {

class CardLogic;

std::unique_ptr<CardLogic> new_article_card();

// What the card's buttons do with an article's code. Whoever makes such a print sets it at the start; a
// button without one is grey.
struct ArticleCommands {
    using Command = void (*)(std::string_view article);

    Command lista_lotti_from_form = nullptr;
    Command sit_ord_cli_from_form = nullptr;
    Command sit_ord_for_from_form = nullptr;
    Command stampa_prezzi = nullptr;
    Command mgscheda_from_form = nullptr;
    Command calcola_indice_di_rotazione = nullptr;  // it stores the index in the article
};
ArticleCommands& article_commands();

}
