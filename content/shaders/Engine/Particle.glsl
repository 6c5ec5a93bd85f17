/*{ "queue": 3000,
    "properties": { "_MainTex": "texture white", "_Color": "color 1 1 1 1" },
    "passes": [ { "blend": "additive", "depthWrite": false, "cull": "off" } ] }*/
#include "Engine/Sprite.glsl"
