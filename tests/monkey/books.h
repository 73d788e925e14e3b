#pragma once

namespace Kelmar::inline Hoardkeep {

// The script verb "books": from then on every change of the player's money needs a reason, or the log has an error.
// What the carriers of a tower take away arrives, none of it twice; whoever pays gets something; and what is handed out
// has been used up, claimed or grown by a level.
void addBookVerb();

}  // namespace Kelmar::inline Hoardkeep
