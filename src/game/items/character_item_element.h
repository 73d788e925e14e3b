#pragma once

#include "game/items/character_views.h"

namespace Kelmar::inline Hoardkeep {

// One of the player's dragons or managers as a row of the inventory: `character_row`. A tap on the row puts the
// character to work, one on its face shows the portrait.
class CharacterItemElement : public StateButtonElement<ActiveInactiveState> {
public:
    CharacterItemElement();
    explicit CharacterItemElement(const Ref<const CharacterItem>& item);
    virtual void updateItem(const Ref<const CharacterItem>& item);

protected:
    virtual void onCharacterSelected();

    Ref<const CharacterItem> charItem_;
    Part<CharacterStateIconElement> characterIconButton_{*this, ""};
    Part<StateControl<CharacterType>> characterState_{*this, "characterState"};
    Part<StateButtonElement<CurrencyType>> sellButton_{characterState_, "sellButton"};

private:
    Property<std::string> name_{characterState_, "name"}, value_{characterState_, "value"};
    Property<int> level_{characterState_, "level"};
    Part<StateControl<Awaken>> awakenState_{characterState_, "awakenIcon"};
    Part<StateControl<Rarity>> stars_{characterState_, "stars"};
    Part<CharacterSkillTimerStateElement> skillPanel_{characterState_, "skillPanel"};
    Ref<Registration> sellable_;
};

// Who works at the place that is to be filled. The card is empty when nobody does.
class AssignedCharacterItemElement : public CharacterItemElement {
public:
    void updateItem(const Ref<const CharacterItem>& item) override;

private:
    void onCharacterSelected() override {}
};

}  // namespace Kelmar::inline Hoardkeep
