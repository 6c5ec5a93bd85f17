#pragma once

#include <array>

/// Numbers of tiles, cells and corners on a cube's face. A face of mesh level M has 2^M × 2^M cells
/// and one vertex more a side; its cells are numbered along a Morton curve, so that those of a tile
/// follow one another.
namespace Corvane::Sky::HiRes::ObjUtils {

/// The bits of both numbers in turn, x first: (1, 0) is 1, (0, 1) is 2, (2, 0) is 4.
int XYToIndex(int x, int y);
void IndexToXY(int index, int& x, int& y);
/// How many binary digits it has; 0 for 0.
int LevelByX(int x);
/// The cells of a tile, by its Morton index and level.
void GetArrayRange(int index, int level, int maxLevel, int& pos, int& len);

/// Lower left, lower right, upper left, upper right.
using Corners = std::array<int, 4>;
Corners GetVerticesByXY(int x, int y, int maxLevel);
Corners GetTileVertices(int x, int y, int level, int maxLevel);

}  // namespace Corvane::Sky::HiRes::ObjUtils
