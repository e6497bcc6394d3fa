/**
 * How much of the sun broken clouds let through to a place on the ground, 0 to 1: patches of shade as wide as a few
 * houses drift over the land, and the widest gap is always where the player stands.
 *
 * Where the frame has passes, the grade shades everything that lies under a cloud; else the ground shades itself.
 */
export const CLOUDS = /* glsl */ `
float chance( vec2 cell ) {
	return fract( sin( dot( mod( cell, 289.0 ), vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
}
float billow( vec2 at ) {
	vec2 cell = floor( at );
	vec2 f = at - cell;
	f *= f * ( 3.0 - 2.0 * f );
	return mix( mix( chance( cell ), chance( cell + vec2( 1.0, 0.0 ) ), f.x ),
		mix( chance( cell + vec2( 0.0, 1.0 ) ), chance( cell + 1.0 ), f.x ), f.y );
}
float sunshine( vec2 place, vec2 player, float time ) {
	vec2 at = place + time * vec2( 0.9, 0.5 );
	vec2 aside = place - player;
	float clouds = 0.62 * billow( at / 17.0 ) + 0.26 * billow( at / 6.0 + 31.0 ) + 0.12 * billow( at / 2.0 + 77.0 );
	return smoothstep( 0.47, 0.57, clouds + 0.38 * exp( - 0.022 * dot( aside, aside ) ) );
}`;
