// The wedge that is open, between two planes through the body's axis. _Opening holds x and z of their
// normals, which point into it; zero: nothing is open.

// How far a place lies inside, below 0 outside.
float DepthInOpening(vec3 at) {
    return min(dot(at.xz, _Opening.xy), dot(at.xz, _Opening.zw));
}
