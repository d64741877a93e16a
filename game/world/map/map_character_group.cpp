/*
 * Puts a musician on each place that PlacesOf finds for the given instruments, and skips an
 * instrument whose place is null.
 */
#include "game/world/map/map_character_group.h"

#include "game/concert/band/musician.h"

COMPONENT(MapCharacterGroup, StageGroup)

void MapCharacterGroup::CreateNpc(const std::vector<std::string>& instruments) {
    const std::vector<Object*> places = PlacesOf(instruments);
    for (size_t index = 0; index < places.size(); ++index) {
        if (places[index]) Musician::CreateOnMap(instruments[index], *places[index]);
    }
}
