// Tiles: squares of a cube's faces with pictures of their own, finer than the globe's maps. Body.glsl
// includes it where TILES is defined. Whatever else it needs lies on those maps.

vec2 uv;       // On the globe's maps
vec4 tangent;  // East

// First of all in main.
void FindPlace() {
    vec3 up = normalize(place);
    // Longitudes leap somewhere, and there a card would choose the smallest picture.
    float behind = atan(up.z, up.x) / 6.28318531, before = fract(behind);
    float east = fwidth(behind) <= fwidth(before) + 1e-5 ? behind : before;
    uv = vec2(east, asin(clamp(up.y, -1.0, 1.0)) / 3.14159265) + 0.5;
    tangent = vec4(normalize(vec3(-up.z, 0, up.x) + vec3(0, 0, 1e-6)), -1);
}

// The first and the last pixel lie on the border, and neighbours have the same there.
vec3 OnTile(sampler2D tile, vec4 part) {
    vec2 side = vec2(textureSize(tile, 0));
    return texture(tile, (ScaleAndOffset(onFace, part) * (side - 1.0) + 0.5) / side).rgb;
}

// 1 where a tile's picture is to be seen: while it is coarser than the map, that one stays. Tiles have
// no smaller copies for the disc's edge, where a pixel covers much ground.
float TileCounts(sampler2D tile, vec4 part, sampler2D map) {
    float facing = dot(normalize(normal), normalize(CameraPositionInObject - place));
    float around = 4.0 * part.x * float(textureSize(tile, 0).x - 1);
    return around > float(textureSize(map, 0).x) ? smoothstep(0.05, 0.3, facing) : 0.0;
}

vec3 GroundColour() {
    vec3 coarse = OnMap(_MainTexOfGlobe, uv).rgb;
    vec3 fine = OnTile(_MainTex, _MainTex_ST);
    // Tiles keep tints coarsely: what differs little from the map's is only that.
    vec3 off = fine - coarse;
    vec3 tint = off - dot(off, vec3(0.299, 0.587, 0.114));
    fine -= clamp(tint, -0.05, 0.05);
    return mix(coarse, fine, TileCounts(_MainTex, _MainTex_ST, _MainTexOfGlobe));
}

#ifdef HAS_BumpTex
vec3 GroundRelief(float tiles) {
    vec3 coarse = OnMap(_BumpTexOfGlobe, uv, tiles).xyz * 2.0 - 1.0;
    vec2 slope = OnTile(_BumpTex, _BumpTex_ST).xy * 2.0 - 1.0;
    // Single pixels of the steepest walls would otherwise turn black.
    vec3 fine = vec3(slope, sqrt(max(0.15, 1.0 - dot(slope, slope))));
    return mix(coarse, fine, TileCounts(_BumpTex, _BumpTex_ST, _BumpTexOfGlobe));
}

// Blue is free in the relief, and tells where water is.
float TileSea(float coarse) {
    float fine = OnTile(_BumpTex, _BumpTex_ST).z;
    return mix(coarse, fine, TileCounts(_BumpTex, _BumpTex_ST, _BumpTexOfGlobe));
}
#endif
