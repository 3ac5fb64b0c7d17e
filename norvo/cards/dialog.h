// Windows that wait over a card or list until they are answered: find, lookup, notes.
#pragma once

namespace norvo {

void open_dialog(int member, int window);  // by its 'WCDA'

}
