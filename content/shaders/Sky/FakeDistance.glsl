// A star that is tiny on the screen is drawn larger, in all its layers by the same factor.

#ifdef VERTEX
vec3 FromFar(vec3 position) {
#ifdef FAKE_DISTANCE
    return position * _FakeDistance;
#else
    return position;
#endif
}
#endif
