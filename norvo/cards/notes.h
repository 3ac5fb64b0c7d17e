// The notes of a card: free text that belongs to it and is saved with it.
#pragma once

#include <string_view>

namespace norvo {

class CardWindow;

void edit_notes(CardWindow& card);

using NotesPrint = void (*)(std::string_view archive, std::string_view card, std::string_view text);
void install_notes_print(NotesPrint print);

}
