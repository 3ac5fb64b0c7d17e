// The card of an article, a kit or an associated article.
#pragma once

#include <memory>
#include <string_view>

namespace norvo {

class CardLogic;

std::unique_ptr<CardLogic> new_article_card();

// The prints that the card offers of an article. The areas that make them set them at the start.
struct ArticleCommands {
    using Command = void (*)(std::string_view article);

    Command lista_lotti_from_form = nullptr;
    Command sit_ord_cli_from_form = nullptr;
    Command sit_ord_for_from_form = nullptr;
    Command stampa_prezzi = nullptr;
    Command mgscheda_from_form = nullptr;
};
ArticleCommands& article_commands();

}
