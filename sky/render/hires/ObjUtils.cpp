/*
 * Converts between tile addresses and the numbers of cells and vertices in a face's mesh.
 */
#include "sky/render/hires/ObjUtils.h"

#include <bit>

namespace Corvane::Sky::HiRes::ObjUtils {

int XYToIndex(int x, int y) {
    int index = 0;
    // For (3, 1) bit 0 gives 1 + 2 and bit 1 gives 4, so 7. Neither number may be negative, as the
    // loop ends when no bits are left.
    for (int bit = 0; (x | y) >> bit; ++bit)
        index |= (x >> bit & 1) << 2 * bit | (y >> bit & 1) << (2 * bit + 1);
    return index;
}

void IndexToXY(int index, int& x, int& y) {
    x = y = 0;
    for (int bit = 0; index >> 2 * bit; ++bit) {
        x |= (index >> 2 * bit & 1) << bit;
        y |= (index >> (2 * bit + 1) & 1) << bit;
    }
}

int LevelByX(int x) {
    return std::bit_width(static_cast<unsigned>(x));
}

void GetArrayRange(int index, int level, int maxLevel, int& pos, int& len) {
    // With maxLevel 3, tile 2 of level 1 has 16 cells from number 32 on.
    len = 1 << 2 * (maxLevel - level);
    pos = index * len;
}

Corners GetVerticesByXY(int x, int y, int maxLevel) {
    return GetTileVertices(x, y, maxLevel, maxLevel);
}

Corners GetTileVertices(int x, int y, int level, int maxLevel) {
    // With maxLevel 3, tile (1, 0) of level 1 has side 9 and size 4, which gives 4, 8, 40 and 44.
    const int side = (1 << maxLevel) + 1, size = 1 << (maxLevel - level);
    const int first = (x + y * side) * size;
    return {first, first + size, first + side * size, first + side * size + size};
}

}  // namespace Corvane::Sky::HiRes::ObjUtils
